#pragma once

#include "platform/app/AppControl.h"

/// What every request but the country list tells the store.
struct BuyConfiguration {
    /// 0 sells for real; any other mode is a test, in which the store is told the next three.
    int mode = 0;
    Tizen::Base::String deviceModel;
    Tizen::Base::String mcc;
    Tizen::Base::String mnc;
    Tizen::Base::String itemGroupId;
};

/// One request to the platform store: `Construct` it, `Add` the operation's keys and `Start` it. Each step
/// answers `Failure` before a successful `Construct`. UI thread only.
class BuyAppControlRequest {
public:
    using String = Tizen::Base::String;

    static constexpr char const* purchaseOperation = "http://tizen.org/appcontrol/operation/iap/purchase";
    static constexpr char const* itemListOperation =
        "http://tizen.org/appcontrol/operation/iap/get_item_list";
    static constexpr char const* purchasedListOperation =
        "http://tizen.org/appcontrol/operation/iap/get_purchased_item_list";
    static constexpr char const* countryListOperation =
        "http://tizen.org/appcontrol/operation/iap/get_country_list";

    /// The providers of the three lists, and of everything else.
    static constexpr char const* serviceProvider = "tizeninapp.IapService";
    static constexpr char const* clientProvider = "tizeninapp.IapClient";

    /// `configuration` may be null. An empty operation is an `InvalidArgument`, and a second call an
    /// `InvalidState`.
    result Construct(String const& operationId, BuyConfiguration const* configuration);

    result Add(String const& key, String const& value);
    result Add(String const& key, int value);

    /// `ObjectNotFound` when there is no store. The request need not live until the answer comes.
    result Start(Tizen::App::IAppControlResponseListener& listener) const;

private:
    bool _isConstructed() const { return !_operationId.IsEmpty(); }

    String _operationId;
    Tizen::Base::Collection::HashMap _extraData;
};

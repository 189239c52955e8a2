#pragma once

#include "game/store/BuyListener.h"
#include "platform/app/AppControl.h"

/// The client of the platform store, which it reaches through application controls. It remembers nothing of
/// its requests: the caller numbers them, and each answer brings its number back. Answers that come after its
/// destruction are dropped. UI thread only.
///
/// A request's result says only whether the store has taken it; one that fails gets no answer.
class BuyEngine final : public Tizen::App::IAppControlResponseListener {
public:
    using String = Tizen::Base::String;

    struct Configuration {
        /// 0 sells for real; any other mode is a test, in which the store is told the next three.
        int mode = 0;
        String deviceModel;
        String mcc;
        String mnc;
        String itemGroupId;
    };

    /// The providers of the lists and of purchases.
    static constexpr char const* serviceProvider = "tizeninapp.IapService";
    static constexpr char const* clientProvider = "tizeninapp.IapClient";

    /// The listener must outlive the engine, and not destroy it during an answer.
    BuyEngine(BuyListener& listener, Configuration const& configuration)
        : _configuration(configuration), _listener(listener) {}

    result RequestItemInformationList(int transactionId, int startNumber, int endNumber);
    result RequestPurchasedItemInformationList(int transactionId, int startNumber, int endNumber);
    /// The engine resumes the purchase by itself once the store has issued the ticket.
    result RequestPurchaseItem(int transactionId, BuyItemInformation const& item);
    result RequestCountryList(int transactionId);

    void OnAppControlCompleteResponseReceived(String const& appId, String const& operationId,
                                              Tizen::App::AppControlResult appControlResult,
                                              Tizen::Base::Collection::IMap const* extraData) override;

private:
    using HashMap = Tizen::Base::Collection::HashMap;
    using IMap = Tizen::Base::Collection::IMap;

    /// With the configuration's keys.
    HashMap _makeRequest(int transactionId) const;
    result _start(char const* provider, char const* operation, HashMap const& request);
    result _requestList(char const* operation, int transactionId, int startNumber, int endNumber);
    result _resumePurchase(int transactionId);

    void _onPurchaseInitialized(int transactionId, int code, IMap const& answer);

    Configuration _configuration;
    BuyListener& _listener;
};

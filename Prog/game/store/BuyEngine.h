#pragma once

#include "game/store/BuyAppControlRequest.h"
#include "game/store/BuyListener.h"

/// The client of the platform store, which it reaches through application controls. It remembers nothing of
/// its requests: the caller numbers them, and each answer brings its number back. Answers that come after its
/// destruction are dropped. UI thread only.
///
/// A request's result says only whether the store has taken it; one that fails gets no answer.
class BuyEngine final : public Tizen::App::IAppControlResponseListener {
public:
    using String = Tizen::Base::String;
    using Configuration = BuyConfiguration;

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
    using IMap = Tizen::Base::Collection::IMap;

    /// With the configuration's keys and the transaction.
    BuyAppControlRequest _makeRequest(char const* operation, int transactionId) const;
    result _requestList(char const* operation, int transactionId, int startNumber, int endNumber);
    result _resumePurchase(int transactionId);

    void _onPurchaseInitialized(int transactionId, int code, IMap const& answer);

    Configuration _configuration;
    BuyListener& _listener;
};

/*
 * Sends requests to the platform store and turns its answers into listener calls. A request is
 * filled with keys and started with this engine as the receiver of its answer. The answer comes in
 * through `OnAppControlCompleteResponseReceived`, where the `_method` text picks the listener's
 * method. The transaction number is what links the two, as no request is kept. A purchase takes
 * two rounds: a successful answer with a ticket makes the engine send a second request, which
 * resumes it.
 */
#include "game/store/BuyEngine.h"

#include "game/store/BuyAppControlSerialization.h"

#include <algorithm>

using namespace BuyAppControlSerialization::Helpers;
using Tizen::IsFailed;
using Request = BuyAppControlRequest;

namespace {

constexpr int storeCodes[] = {0, 100, 200, 9000, 9200, 9201, 9203, 9207};

// A code outside `storeCodes` becomes `unknown`, and so does a missing or unreadable one, since a
// failed read leaves the starting value: 9200 stays 9200, while 9202 becomes -1.
int readCode(IMap const& answer) {
    int code = BuyResult::unknown;
    IntegerFromHashMap(answer, "_result", code);
    return std::ranges::count(storeCodes, code) != 0 ? code : BuyResult::unknown;
}

} // namespace

result BuyEngine::RequestItemInformationList(int transactionId, int startNumber, int endNumber) {
    return _requestList(Request::itemListOperation, transactionId, startNumber, endNumber);
}

result BuyEngine::RequestPurchasedItemInformationList(int transactionId, int startNumber, int endNumber) {
    return _requestList(Request::purchasedListOperation, transactionId, startNumber, endNumber);
}

result BuyEngine::RequestPurchaseItem(int transactionId, BuyItemInformation const& item) {
    Request request = _makeRequest(Request::purchaseOperation, transactionId);
    request.Add("_itemId", item.itemId);
    request.Add("_itemGroupId", item.itemGroupId);
    return request.Start(*this);
}

result BuyEngine::RequestCountryList(int transactionId) {
    Request request;
    // This request goes without the configuration, so it can't be made by `_makeRequest`.
    request.Construct(Request::countryListOperation, nullptr);
    request.Add("_transactionId", transactionId);
    return request.Start(*this);
}

Request BuyEngine::_makeRequest(char const* operation, int transactionId) const {
    Request request;
    request.Construct(operation, &_configuration);
    request.Add("_transactionId", transactionId);
    return request;
}

result BuyEngine::_requestList(char const* operation, int transactionId, int startNumber, int endNumber) {
    Request request = _makeRequest(operation, transactionId);
    request.Add("_startNumber", startNumber);
    request.Add("_endNumber", endNumber);
    // The group comes from the configuration here, while a purchase takes it from the item.
    request.Add("_itemGroupId", _configuration.itemGroupId);
    return request.Start(*this);
}

// Sends the purchase operation again under the same number, with the resume key in place of the
// item's keys.
result BuyEngine::_resumePurchase(int transactionId) {
    Request request = _makeRequest(Request::purchaseOperation, transactionId);
    request.Add("_purchaseResume", "1");
    return request.Start(*this);
}

void BuyEngine::OnAppControlCompleteResponseReceived(String const&, String const&,
                                                     Tizen::App::AppControlResult, IMap const* extraData) {
    String method;
    if (!extraData || IsFailed(StringFromHashMap(*extraData, "_method", method))) {
        return;
    }
    IMap const& answer = *extraData;
    int const code = readCode(answer);
    int transactionId = -1;
    IntegerFromHashMap(answer, "_transactionId", transactionId);

    if (method == "OnPurchaseItemInitialized") {
        _onPurchaseInitialized(transactionId, code, answer);
    } else if (method == "OnPurchaseItemFinished") {
        BuyPurchasedItemInformation item;
        // A failed read replaces the store's code, and the item goes out with whatever was read
        // before the failure.
        bool const isRead = !IsFailed(PurchasedItemInformationFromHashMap(answer, item, ""));
        _listener.OnPurchaseItemFinished(transactionId, isRead ? code : BuyResult::failure, item);
    } else if (method == "OnItemInformationListReceived") {
        BuyItemList<BuyItemInformation> list;
        bool const isRead = !IsFailed(ItemInformationListFromHashMap(answer, list));
        _listener.OnItemInformationListReceived(transactionId, isRead ? code : BuyResult::unreadableItemList,
                                                list);
    } else if (method == "OnPurchasedItemInformationListReceived") {
        BuyItemList<BuyPurchasedItemInformation> list;
        bool const isRead = !IsFailed(PurchasedItemInformationListFromHashMap(answer, list));
        _listener.OnPurchasedItemInformationListReceived(transactionId, isRead ? code : BuyResult::failure,
                                                         list);
    } else if (Tizen::Base::Collection::HashMap countries;
               method == "OnCountryListReceived" && !IsFailed(CountriesFromHashMap(answer, countries))) {
        _listener.OnCountryListReceived(transactionId, code, countries);
    }
}

void BuyEngine::_onPurchaseInitialized(int transactionId, int code, IMap const& answer) {
    BuyTicketInformation ticket;
    bool const hasTicket = !IsFailed(TicketInformationFromHashMap(answer, ticket));
    // The order of the tests matters: without a ticket no resume is sent. With a ticket, code 0
    // and a resume that fails to start, the listener gets 0 and then 9000. With a ticket and code
    // 100 it gets only the 100, and no end is reported from here.
    bool const isStuck =
        !hasTicket || (code == BuyResult::success && IsFailed(_resumePurchase(transactionId)));
    _listener.OnPurchaseItemInitialized(transactionId, hasTicket ? code : BuyResult::failure, ticket);
    if (isStuck) {
        // The store will say no more, and the listener waits for an end.
        _listener.OnPurchaseItemFinished(transactionId, BuyResult::failure, {});
    }
}

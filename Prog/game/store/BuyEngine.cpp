#include "game/store/BuyEngine.h"

#include "game/store/BuyAppControlSerialization.h"
#include "platform/base/Numbers.h"

#include <algorithm>

using namespace BuyAppControlSerialization::Helpers;
using Tizen::IsFailed;
using Tizen::Base::Integer;

namespace {

constexpr char const* operationSite = "http://tizen.org/";
constexpr char const* purchaseOperation = "appcontrol/operation/iap/purchase";
constexpr char const* itemListOperation = "appcontrol/operation/iap/get_item_list";
constexpr char const* purchasedListOperation = "appcontrol/operation/iap/get_purchased_item_list";
constexpr char const* countryListOperation = "appcontrol/operation/iap/get_country_list";

constexpr int storeCodes[] = {0, 100, 200, 9000, 9200, 9201, 9203, 9207};

int readCode(IMap const& answer) {
    int code = BuyResult::unknown;
    IntegerFromHashMap(answer, "_result", code);
    return std::ranges::count(storeCodes, code) != 0 ? code : BuyResult::unknown;
}

} // namespace

result BuyEngine::RequestItemInformationList(int transactionId, int startNumber, int endNumber) {
    return _requestList(itemListOperation, transactionId, startNumber, endNumber);
}

result BuyEngine::RequestPurchasedItemInformationList(int transactionId, int startNumber, int endNumber) {
    return _requestList(purchasedListOperation, transactionId, startNumber, endNumber);
}

result BuyEngine::RequestPurchaseItem(int transactionId, BuyItemInformation const& item) {
    HashMap request = _makeRequest(transactionId);
    request.Add("_itemId", item.itemId);
    request.Add("_itemGroupId", item.itemGroupId);
    return _start(clientProvider, purchaseOperation, request);
}

result BuyEngine::RequestCountryList(int transactionId) {
    return _start(serviceProvider, countryListOperation,
                  {{"_transactionId", Integer::ToString(transactionId)}});
}

BuyEngine::HashMap BuyEngine::_makeRequest(int transactionId) const {
    HashMap request;
    if (_configuration.mode != 0) {
        request.Add("_mcc", _configuration.mcc);
        request.Add("_mnc", _configuration.mnc);
        request.Add("_deviceModel", _configuration.deviceModel);
    }
    request.Add("_mode", Integer::ToString(_configuration.mode));
    request.Add("_transactionId", Integer::ToString(transactionId));
    return request;
}

result BuyEngine::_start(char const* provider, char const* operation, HashMap const& request) {
    auto const control = Tizen::App::AppManager::FindAppControlN(provider, String(operationSite) + operation);
    return control ? control->Start(nullptr, nullptr, &request, this) : Tizen::Result::ObjectNotFound;
}

result BuyEngine::_requestList(char const* operation, int transactionId, int startNumber, int endNumber) {
    HashMap request = _makeRequest(transactionId);
    request.Add("_startNumber", Integer::ToString(startNumber));
    request.Add("_endNumber", Integer::ToString(endNumber));
    request.Add("_itemGroupId", _configuration.itemGroupId);
    return _start(serviceProvider, operation, request);
}

result BuyEngine::_resumePurchase(int transactionId) {
    HashMap request = _makeRequest(transactionId);
    request.Add("_purchaseResume", "1");
    return _start(clientProvider, purchaseOperation, request);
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
    } else if (HashMap countries;
               method == "OnCountryListReceived" && !IsFailed(CountriesFromHashMap(answer, countries))) {
        _listener.OnCountryListReceived(transactionId, code, countries);
    }
}

void BuyEngine::_onPurchaseInitialized(int transactionId, int code, IMap const& answer) {
    BuyTicketInformation ticket;
    bool const hasTicket = !IsFailed(TicketInformationFromHashMap(answer, ticket));
    bool const isStuck =
        !hasTicket || (code == BuyResult::success && IsFailed(_resumePurchase(transactionId)));
    _listener.OnPurchaseItemInitialized(transactionId, hasTicket ? code : BuyResult::failure, ticket);
    if (isStuck) {
        // The store will say no more, and the listener waits for an end.
        _listener.OnPurchaseItemFinished(transactionId, BuyResult::failure, {});
    }
}

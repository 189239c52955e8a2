/*
 * Sells through the Tizen store engine, which answers requests by callbacks. A request takes its
 * number from _lastTransactionId, and the callback brings that number back: _queries holds the ids
 * asked for under it, and _purchases the purchase under way. _products gathers what is known of
 * each id across requests. A product's information must have arrived before it can be bought or
 * reported as owned, so getProductsInfo() comes first.
 */
#include "game/monetization/TizenInAppPurchaseManager.h"

#include "game/monetization/InAppPurchaseManager.h"
#include "ovs/Log.h"

namespace monetization {
namespace {

using Tizen::GetErrorMessage;
using Tizen::IsFailed;

constexpr char const* logChannel = "monetization.tizen";

// Both list requests ask for this range of item numbers, whatever ids the caller is interested in.
constexpr int firstItem = 1;
constexpr int lastItem = 15;

BuyEngine::Configuration storeConfiguration(char const* itemGroupId) {
    return {.mode = 0, .deviceModel = "GT-I8800", .mcc = "250", .mnc = "01", .itemGroupId = itemGroupId};
}

void logAnswer(char const* method, int transactionId, int code) {
    OVS_LOG(code == BuyResult::success ? ovs::MSG_REPORT : ovs::MSG_ERROR, logChannel)
        << method << ": " << transactionId << ": " << code;
}

void logFailedList(char const* request, int transactionId, result code) {
    OVS_LOG_ERROR(logChannel) << "_buyEngine->" << request << "(" << transactionId << ", " << firstItem
                              << ", " << lastItem << "): failed: " << GetErrorMessage(code);
}

ProductInfo describe(std::string const& id, BuyItemInformation const& item) {
    // The UTF-8 temporaries die at the end of this statement, so the fields have to hold copies of
    // the text and not pointers to it.
    return {.descr = item.itemDescription.ToUtf8().c_str(),
            .title = item.itemName.ToUtf8().c_str(),
            .price = item.GetFormattedPrice(true).ToUtf8().c_str(),
            .id = id.c_str(),
            .priceNum = static_cast<float>(item.itemPrice),
            .priceLocale = item.currencyUnit.ToUtf8().c_str()};
}

/// The server expects the parts as they are, unescaped.
std::string makeReceipt(BuyTicketInformation const& ticket) {
    // For the parts U, P, A, B and C the result is U?purchaseID=P&param1=A&param2=B&param3=C.
    return (ticket.ticketVerifyUrl + "?purchaseID=" + ticket.ticketPurchaseId + "&param1=" +
            ticket.ticketParam1 + "&param2=" + ticket.ticketParam2 + "&param3=" + ticket.ticketParam3)
        .ToUtf8();
}

void reportFailure(char const* productId) {
    InAppPurchaseManager::invokePurchasedProductEvent(productId, false, "");
}

} // namespace

TizenInAppPurchaseManager::TizenInAppPurchaseManager(char const* itemGroupId)
    : _buyEngine(*this, storeConfiguration(itemGroupId)) {
    OVS_LOG_REPORT(logChannel) << "()";
}

TizenInAppPurchaseManager::~TizenInAppPurchaseManager() {
    OVS_LOG_REPORT(logChannel) << "~()";
}

void TizenInAppPurchaseManager::markProductConsumable(char const* productId) {
    OVS_LOG_REPORT(logChannel) << "markProductConsumable: " << productId;
    // The record is created if need be, so a product can be marked before its information arrives.
    // Storing the information later leaves the mark alone.
    _products[productId].consumable = true;
}

void TizenInAppPurchaseManager::getProductsInfo(ProductIds const& ids) {
    OVS_LOG_REPORT(logChannel) << "getProductsInfo: products count: " << ids.size();
    if (ids.empty()) {
        return;
    }
    int const transactionId = ++_lastTransactionId;
    for (auto const& id : ids) {
        // Recorded before the request is made, because the callback and the failure path below
        // both find the ids by this number.
        _queries[transactionId].insert(id.c_str());
    }
    result const code = _buyEngine.RequestItemInformationList(transactionId, firstItem, lastItem);
    if (IsFailed(code)) {
        logFailedList("RequestItemInformationList", transactionId, code);
        // A request that didn't start gets no callback, so the answer is given here.
        _reportProducts(transactionId);
    }
}

void TizenInAppPurchaseManager::OnItemInformationListReceived(int transactionId, int code,
                                                              BuyItemList<BuyItemInformation> const& list) {
    logAnswer("OnItemInformationListReceived", transactionId, code);
    auto const query = _queries.find(transactionId);
    if (code == BuyResult::success && query != _queries.end()) {
        for (BuyItemInformation const& item : list) {
            // The request names a range and not the ids, so the list can hold other items. If a
            // and c were asked for and a, b and c arrive, b is skipped.
            if (std::string const id = item.itemId.ToUtf8(); query->second.contains(id)) {
                _products[id].info = item;
            }
        }
    }
    // Reached with any code, so that a failed query is answered too.
    _reportProducts(transactionId);
}

void TizenInAppPurchaseManager::_reportProducts(int transactionId) {
    // The query leaves the map before the event is raised. A second answer with the same number
    // then reports nothing, and a listener may start a new query from inside the event.
    auto const query = _queries.extract(transactionId);
    if (!query) {
        return;
    }
    InAppPurchaseManager::Products answer;
    for (std::string const& id : query.mapped()) {
        // Information from earlier queries counts as well: an id described before is reported as a
        // product even if this query failed, while one never described goes to the invalid ids.
        if (auto const& info = _products[id].info) {
            answer.products.pushGrowing(describe(id, *info));
        } else {
            answer.invalidIds.pushGrowing(id.c_str());
        }
    }
    InAppPurchaseManager::invokeProductsInfoEvent(answer);
}

void TizenInAppPurchaseManager::purchaseProduct(char const* productId, char const*) {
    OVS_LOG_REPORT(logChannel) << "purchaseProduct: " << productId;
    // An unknown id gets an empty record here, which has no information and so takes the failure
    // path below.
    ProductData const& product = _products[productId];
    if (!product.info) {
        OVS_LOG_ERROR(logChannel) << "purchaseProduct: product info is not initialized";
        reportFailure(productId);
        return;
    }
    // The engine needs the item as the store described it, not just its id. The number is raised
    // within the call, so the lines below use _lastTransactionId as the number of this purchase.
    result const code = _buyEngine.RequestPurchaseItem(++_lastTransactionId, *product.info);
    if (IsFailed(code)) {
        OVS_LOG_ERROR(logChannel) << "purchaseProduct: RequestPurchaseItem(" << _lastTransactionId << ", "
                                  << productId << "): failed: " << GetErrorMessage(code);
        reportFailure(productId);
        return;
    }
    // Stored only once the request has been accepted, so a refused one leaves no entry behind.
    _purchases[_lastTransactionId].productId = productId;
}

// First of the two steps of a purchase. Success only stores the receipt, since the ticket is not
// available in the finishing callback; the listeners hear nothing yet. A failure ends the purchase
// at once.
void TizenInAppPurchaseManager::OnPurchaseItemInitialized(int transactionId, int code,
                                                          BuyTicketInformation const& ticket) {
    logAnswer("OnPurchaseItemInitialized", transactionId, code);
    if (code != BuyResult::success) {
        _failPurchase(transactionId);
    } else if (auto const purchase = _purchases.find(transactionId); purchase != _purchases.end()) {
        std::string const& receipt = purchase->second.buyVerifyUrl = makeReceipt(ticket);
        // Only the length is logged, because the text is what the listeners later get as the
        // receipt.
        OVS_LOG_REPORT(logChannel) << "OnPurchaseItemInitialized: productData.buyVerifyUrl: "
                                   << receipt.size() << " bytes";
    }
}

void TizenInAppPurchaseManager::OnPurchaseItemFinished(int transactionId, int code,
                                                       BuyPurchasedItemInformation const&) {
    logAnswer("OnPurchaseItemFinished", transactionId, code);
    if (code != BuyResult::success) {
        _failPurchase(transactionId);
    } else if (auto const entry = _purchases.extract(transactionId)) {
        Purchase const& purchase = entry.mapped();
        InAppPurchaseManager::invokePurchasedProductEvent(purchase.productId.c_str(), true,
                                                          purchase.buyVerifyUrl.c_str());
    }
}

void TizenInAppPurchaseManager::_failPurchase(int transactionId) {
    auto const entry = _purchases.extract(transactionId);
    // Unlike a success, a failure with an unknown number is still reported, with an empty id.
    reportFailure(entry ? entry.mapped().productId.c_str() : "");
}

void TizenInAppPurchaseManager::getPurchasedProducts() {
    OVS_LOG_REPORT(logChannel) << "getPurchasedProducts request";
    // Nothing is recorded under this number, as the answer is handled without looking it up.
    result const code =
        _buyEngine.RequestPurchasedItemInformationList(++_lastTransactionId, firstItem, lastItem);
    if (IsFailed(code)) {
        logFailedList("RequestPurchasedItemInformationList", _lastTransactionId, code);
    }
}

void TizenInAppPurchaseManager::OnPurchasedItemInformationListReceived(
    int transactionId, int code, BuyItemList<BuyPurchasedItemInformation> const& list) {
    logAnswer("OnPurchasedItemInformationListReceived", transactionId, code);
    // Neither a failure nor an empty list raises an event, so a caller can't wait for one to learn
    // that nothing is owned.
    if (code != BuyResult::success || list.GetCount() == 0) {
        return;
    }
    OVS_LOG_REPORT(logChannel) << "\tpurchased items count: " << list.GetCount() << " (" << list.startNumber
                               << "," << list.endNumber << ")";
    if (list.startNumber == firstItem && list.endNumber == lastItem) {
        OVS_LOG_WARNING(logChannel) << "\tpurchased too many items.. should request next part";
    }
    for (BuyPurchasedItemInformation const& item : list) {
        _reportOwned(item);
    }
}

void TizenInAppPurchaseManager::_reportOwned(BuyPurchasedItemInformation const& item) {
    std::string const id = item.itemId.ToUtf8();
    ProductData const& product = _products[id];
    // Items are reported only if an earlier product query described them; the others are logged
    // and left out. Hence getProductsInfo() should be answered before getPurchasedProducts() is
    // called.
    if (!product.info) {
        OVS_LOG_ERROR(logChannel) << "\tpurchased item has no initialized info: " << id;
    } else if (product.consumable) {
        OVS_LOG_REPORT(logChannel) << "\tpurchased item is consumable skip reporting purchase: " << id;
    } else {
        // The receipt here is the payment id, whereas a new purchase carries the text from
        // makeReceipt(). Listeners get both through the same event.
        InAppPurchaseManager::invokePurchasedProductEvent(id.c_str(), true, item.paymentId.ToUtf8().c_str());
    }
}

void TizenInAppPurchaseManager::OnCountryListReceived(int transactionId, int code,
                                                      Tizen::Base::Collection::IMap const&) {
    logAnswer("OnCountryListReceived", transactionId, code);
}

} // namespace monetization

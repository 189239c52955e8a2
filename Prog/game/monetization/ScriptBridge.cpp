/*
 * Joins the scripts to the platform store. The constructor starts the purchase service with a
 * Tizen back-end and subscribes to its events; script values are converted to native ids for the
 * requests, and the answers are posted to the network manager's Lua event handler. What is posted
 * owns its data, because the event's data need not outlast the event.
 */
#include "game/monetization/ScriptBridge.h"

#include "game/monetization/TizenInAppPurchaseManager.h"
#include "game/net/PostToScripts.h"
#include "game/utils/Settings.h"
#include "luax/TableIterator.h"
#include "ovs/Log.h"

namespace monetizationHelper {
namespace {

constexpr char const* logChannel = "MonetizationHelper";

} // namespace

Manager::Manager() {
    std::string const itemGroupId = utils::textSetting(itemGroupSetting);
    // Has to precede componentInit(), since the service takes its back-end from the configuration
    // when it is constructed.
    Purchases::configure({new monetization::TizenInAppPurchaseManager(itemGroupId.c_str())});
    _purchases = Purchases::componentInit();
    _purchases->purchasedProductEvent.connect(this, &Manager::onPurchasedCallback);
    _purchases->productsInfoEvent.connect(this, &Manager::onProductsInfoCallback);
}

Manager::~Manager() {
    // The listeners are removed while the service still exists; they point to this object, and the
    // events are the service's members.
    _purchases->purchasedProductEvent.disconnect(this, &Manager::onPurchasedCallback);
    _purchases->productsInfoEvent.disconnect(this, &Manager::onProductsInfoCallback);
    Purchases::componentTerm();
}

bool Manager::getProductsInfo(luax::Table const& exchangeList) {
    monetization::ProductIds ids;
    // Only the values count, not the keys: both {"a", "b"} and {x = "a", y = "b"} ask for a and b.
    for (luax::TableIterator entry(exchangeList); !entry.isEnd(); entry.next()) {
        if (!ids.pushGrowing(entry.value().toString().data())) {
            OVS_LOG_ERROR(logChannel) << "missing exchangeProducts list";
            return false;
        }
    }
    if (ids.empty()) {
        OVS_LOG_ERROR(logChannel) << "missing exchange list";
        return false;
    }
    _purchases->getProductsInfo(ids);
    return true;
}

void Manager::purchaseProductMarket(luax::Object const& productId, luax::Object const& receipt) {
    _purchases->purchaseProduct(productId.toString().data(), receipt.toString().data());
}

void Manager::onProductsInfoCallback(Purchases::Products const& answer) {
    // Ids that the store didn't describe are not passed on. If one of three is described, the
    // scripts get a success with that one product.
    if (answer.products.empty()) {
        net::postToScripts(&net::LuaEventHandler::productFailedCallback);
        return;
    }
    cstl::RefPtr<RpcProductMessage> const message(new RpcProductMessage);
    for (monetization::ProductInfo const& product : answer.products) {
        message->products.pushGrowing(product);
    }
    net::postToScripts(&net::LuaEventHandler::productCallback, message);
}

void Manager::onPurchasedCallback(Purchases::PurchasedProduct const& product) {
    // The id is copied into a string because the event's pointer is valid only during the event,
    // while the lambda may run after it.
    net::postToScripts([productId = std::string(product.productId), isPurchased = product.isPurchased,
                        receipt = product.receipt] {
        net::Manager::instance()->getLuaEventHandler()->purchaseCallback(productId.c_str(), isPurchased,
                                                                         receipt.c_str());
    });
}

} // namespace monetizationHelper

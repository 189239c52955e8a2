/*
 * Answers requests without any store, by calling the static invoke functions of
 * InAppPurchaseManager directly. The listeners therefore run before the request returns, and
 * callers must be ready for that.
 */
#include "game/monetization/DummyInAppPurchaseManager.h"

#include "game/monetization/InAppPurchaseManager.h"
#include "ovs/Log.h"

namespace monetization {
namespace {

constexpr char const* logChannel = "DummyInAppPurchaseManager";

} // namespace

DummyInAppPurchaseManager::DummyInAppPurchaseManager() {
    OVS_LOG_REPORT(logChannel) << "()";
}

DummyInAppPurchaseManager::~DummyInAppPurchaseManager() {
    OVS_LOG_REPORT(logChannel) << "~()";
}

void DummyInAppPurchaseManager::getProductsInfo(ProductIds const& ids) {
    InAppPurchaseManager::Products answer;
    for (auto const& id : ids) {
        // The id serves as title and description, and the price is empty. No id is put among the
        // invalid ones.
        answer.products.pushGrowing({.descr = id, .title = id, .price = "", .id = id, .priceLocale = ""});
    }
    InAppPurchaseManager::invokeProductsInfoEvent(answer);
}

void DummyInAppPurchaseManager::purchaseProduct(char const* productId, char const* receipt) {
    InAppPurchaseManager::invokePurchasedProductEvent(productId, true, receipt);
}

} // namespace monetization

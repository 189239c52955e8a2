/*
 * Stands between the game and a store back-end. configure() leaves the back-end in a file-level
 * variable, the constructor picks it up, and requests are forwarded to it. Answers return through
 * the static invoke functions, which find the running instance and emit its events, so a back-end
 * needs no pointer to the manager. The back-end is read once, at construction, so configure() has
 * to come before the start.
 */
#include "game/monetization/InAppPurchaseManager.h"

#include "ovs/Log.h"

namespace monetization {
namespace {

constexpr char const* logChannel = "monetization";

InAppPurchaseManager::Configuration nextConfiguration;

} // namespace

void InAppPurchaseManager::configure(Configuration const& configuration) {
    // Held over both the test and the assignment, so that they form one step for whoever takes the
    // same lock.
    crt::detail::ComponentLock const lock(_holder);
    if (isActive()) {
        _holder.reportLateConfiguration();
    }
    // A late configuration is stored too, but the end of the running instance clears it. To affect
    // the next start, configure() must be called after that end.
    nextConfiguration = configuration;
}

InAppPurchaseManager::InAppPurchaseManager() : _implementation(nextConfiguration.implementation) {}

InAppPurchaseManager::~InAppPurchaseManager() {
    // Drops the file-level reference, which would otherwise keep the back-end alive after the
    // manager and hand it to the next instance.
    nextConfiguration = {};
}

int InAppPurchaseManager::_requestLogLevel() const {
    return _implementation ? ovs::MSG_REPORT : ovs::MSG_ERROR;
}

void InAppPurchaseManager::getProductsInfo(ProductIds const& ids) {
    OVS_LOG(_requestLogLevel(), logChannel) << "getProductsInfo requested: count " << ids.size();
    for (auto const& id : ids) {
        OVS_LOG(_requestLogLevel(), logChannel) << "\tproductId: " << id.c_str();
    }
    if (_implementation) {
        _implementation->getProductsInfo(ids);
    }
}

void InAppPurchaseManager::getPurchasedProducts() {
    OVS_LOG(_requestLogLevel(), logChannel) << "getPurchasedProducts requested";
    if (_implementation) {
        _implementation->getPurchasedProducts();
    }
}

void InAppPurchaseManager::purchaseProduct(char const* productId, char const* receipt) {
    OVS_LOG(_requestLogLevel(), logChannel)
        << "purchaseProduct requested: " << productId << "; receipt: " << (receipt ? "true" : "false");
    if (_implementation) {
        _implementation->purchaseProduct(productId, receipt);
    }
}

void InAppPurchaseManager::invokeProductsInfoEvent(Products const& products) {
    OVS_LOG_REPORT(logChannel) << "invoking productsInfoEvent: invalid ids count: "
                               << products.invalidIds.size()
                               << "; products count: " << products.products.size();
    // A back-end may answer after the manager has gone; such an answer is logged and then dropped.
    if (isActive()) {
        instance()->productsInfoEvent.emit(products);
    }
}

void InAppPurchaseManager::invokePurchasedProductEvent(char const* productId, bool isPurchased,
                                                       char const* receipt) {
    PurchasedProduct const product{productId, isPurchased, receipt};
    // Whoever has a receipt can redeem it, so it stays out of the log.
    OVS_LOG_REPORT(logChannel) << "invoking purchasedProductEvent: productId: " << productId
                               << "; isPurchased: " << int{isPurchased}
                               << "; receipt: " << product.receipt.length() << " bytes";
    if (isActive()) {
        instance()->purchasedProductEvent.emit(product);
    }
}

void InAppPurchaseManager::invokePurchaseUnknownEvent(int errorCode) {
    OVS_LOG_REPORT(logChannel) << "invoking purchaseUnknownEvent: errorCode: " << errorCode;
    if (isActive()) {
        instance()->purchaseUnknownEvent.emit(errorCode);
    }
}

} // namespace monetization

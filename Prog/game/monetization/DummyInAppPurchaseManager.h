#pragma once

#include "game/monetization/InAppPurchaseManagerInterface.h"

namespace monetization {

/// A back-end without a store, for development: inside the request it describes any product by its id, and
/// grants any purchase with the receipt that it was given.
class DummyInAppPurchaseManager final : public InAppPurchaseManagerInterface {
public:
    DummyInAppPurchaseManager();
    ~DummyInAppPurchaseManager() override;

    void getProductsInfo(ProductIds const& ids) override;
    void getPurchasedProducts() override {}
    void purchaseProduct(char const* productId, char const* receipt) override;
};

} // namespace monetization

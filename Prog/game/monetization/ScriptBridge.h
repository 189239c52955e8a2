#pragma once

#include "cstl/Singleton.h"
#include "game/monetization/InAppPurchaseManager.h"

namespace luax {
class Object;
class Table;
} // namespace luax

namespace monetizationHelper {

/// The setting that names the store's group of the game's goods. Its value needs quotes, or the digits would
/// become a number.
inline constexpr char const* itemGroupSetting = "StoreItemGroupId";

/// The scripts' way to the platform store. They create and destroy it, and hear the answers as events of the
/// network manager. Product ids are cut to 63 bytes. UI thread only.
class Manager : public cstl::Singleton<Manager> {
public:
    Manager();
    /// Answers that are still to come are lost.
    ~Manager();

    /// Asks for the products whose ids are the table's values; false when it has none. "onProductCallback"
    /// follows, or "onProductFailedCallback" when the store describes none of them.
    bool getProductsInfo(luax::Table const& exchangeList);

    /// "onPurchaseCallback" follows.
    void purchaseProductMarket(luax::Object const& productId, luax::Object const& receipt);

private:
    using Purchases = monetization::InAppPurchaseManager;

    void onProductsInfoCallback(Purchases::Products const& answer);
    void onPurchasedCallback(Purchases::PurchasedProduct const& product);

    Purchases* _purchases;
};

} // namespace monetizationHelper

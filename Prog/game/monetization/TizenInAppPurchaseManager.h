#pragma once

#include "game/monetization/InAppPurchaseManagerInterface.h"
#include "game/store/BuyEngine.h"

#include <map>
#include <optional>
#include <set>

namespace monetization {

/// The back-end that sells through the platform store. A product can be bought once the store has described
/// it, and only the group's first fifteen items are ever asked for.
class TizenInAppPurchaseManager final : public InAppPurchaseManagerInterface, private BuyListener {
public:
    explicit TizenInAppPurchaseManager(char const* itemGroupId);
    ~TizenInAppPurchaseManager() override;

    /// Without ids there is no answer.
    void getProductsInfo(ProductIds const& ids) override;
    void getPurchasedProducts() override;
    /// The receipt comes from the store, so the argument isn't used.
    void purchaseProduct(char const* productId, char const* receipt) override;

    /// Keeps the product out of the answers to `getPurchasedProducts`.
    void markProductConsumable(char const* productId);

private:
    struct ProductData {
        bool consumable = false;
        /// Nothing until the store has described it.
        std::optional<BuyItemInformation> info;
    };

    struct Purchase {
        std::string productId;
        /// Empty until the ticket has come.
        std::string buyVerifyUrl;
    };

    void OnItemInformationListReceived(int transactionId, int code,
                                       BuyItemList<BuyItemInformation> const& list) override;
    void
    OnPurchasedItemInformationListReceived(int transactionId, int code,
                                           BuyItemList<BuyPurchasedItemInformation> const& list) override;
    void OnPurchaseItemInitialized(int transactionId, int code, BuyTicketInformation const& ticket) override;
    void OnPurchaseItemFinished(int transactionId, int code, BuyPurchasedItemInformation const&) override;
    void OnCountryListReceived(int transactionId, int code, Tizen::Base::Collection::IMap const&) override;

    /// Answers the request of that transaction with what is known by now. Once only.
    void _reportProducts(int transactionId);
    void _reportOwned(BuyPurchasedItemInformation const& item);
    /// Reports the failure even of an unknown transaction, with an empty id.
    void _failPurchase(int transactionId);

    BuyEngine _buyEngine;
    int _lastTransactionId = 0;
    std::map<std::string, ProductData> _products;
    /// The ids of each request for descriptions that has no answer yet, by transaction.
    std::map<int, std::set<std::string>> _queries;
    /// Those under way, by transaction.
    std::map<int, Purchase> _purchases;
};

} // namespace monetization

#pragma once

#include "crt/Component.h"
#include "cstl/Event.h"
#include "cstl/RefPtr.h"
#include "game/monetization/InAppPurchaseManagerInterface.h"
#include "game/monetization/products/ProductInfo.h"

namespace monetization {

/// The game's purchase service, whatever the store: it logs each request, hands it to the back-end that was
/// configured when it started, and raises that one's answers. Without a back-end no answer comes. UI thread
/// only.
class InAppPurchaseManager final : public InAppPurchaseManagerInterface,
                                   public crt::Component<InAppPurchaseManager> {
public:
    static constexpr char const* componentName = "InAppPurchaseManager";

    struct Configuration {
        cstl::RefPtr<InAppPurchaseManagerInterface> implementation;
    };

    struct Products {
        /// What the store didn't describe.
        ProductIds invalidIds;
        cstl::VectorFixNew<ProductInfo> products;
    };

    struct PurchasedProduct {
        /// Empty when the product is unknown. It lasts only for the event.
        char const* productId;
        bool isPurchased;
        /// Empty on failure.
        cstl::StringDC<char> receipt;
    };

    /// For the next start; a running instance keeps its back-end, and the call is reported. The instance's
    /// end clears the configuration.
    static void configure(Configuration const& configuration);

    void getProductsInfo(ProductIds const& ids) override;
    void getPurchasedProducts() override;
    void purchaseProduct(char const* productId, char const* receipt) override;

    // For the back-ends. Without an instance there is nobody to tell.
    static void invokeProductsInfoEvent(Products const& products);
    static void invokePurchasedProductEvent(char const* productId, bool isPurchased, char const* receipt);
    static void invokePurchaseUnknownEvent(int errorCode);

    template <class Argument>
    using Event = cstl::Event1<Argument, cstl::PolicyMultithreadCriticalSection>;

    Event<Products const&> productsInfoEvent;
    Event<PurchasedProduct const&> purchasedProductEvent;
    /// With an error code. Neither back-end raises it.
    Event<int> purchaseUnknownEvent;

private:
    friend Component;

    InAppPurchaseManager();
    ~InAppPurchaseManager() override;

    /// A request that nobody will answer is an error.
    int _requestLogLevel() const;

    cstl::RefPtr<InAppPurchaseManagerInterface> const _implementation;
};

} // namespace monetization

#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/RefObject.h"
#include "cstl/StringDC.h"

namespace monetization {

/// In UTF-8.
using ProductIds = cstl::VectorFixNew<cstl::StringDC<char>>;

/// What can be asked of a store. The answers are events of `InAppPurchaseManager`. UI thread only.
class InAppPurchaseManagerInterface : public cstl::RefObject {
public:
    /// Answered by one `productsInfoEvent`.
    virtual void getProductsInfo(ProductIds const& ids) = 0;
    /// Answered by a `purchasedProductEvent` for each described product that the user owns for good.
    virtual void getPurchasedProducts() = 0;
    /// Answered by `purchasedProductEvent`. `receipt` may be null.
    virtual void purchaseProduct(char const* productId, char const* receipt) = 0;
};

} // namespace monetization

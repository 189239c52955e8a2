#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/RefObject.h"
#include "game/monetization/products/ProductInfo.h"

namespace monetizationHelper {

/// The store's product list, on its way to the scripts.
class RpcProductMessage final : public cstl::RefObject {
public:
    uint32_t getProductsCount() const { return products.size(); }

    /// Null beyond the count.
    monetization::ProductInfo const* getProduct(uint32_t index) const {
        return index < products.size() ? &products[index] : nullptr;
    }

    cstl::ArrayPooled<monetization::ProductInfo> products;
};

} // namespace monetizationHelper

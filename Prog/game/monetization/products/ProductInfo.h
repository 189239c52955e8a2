#pragma once

#include "cstl/StringDC.h"

namespace monetization {

/// What the store says about one product. The texts are UTF-8.
struct ProductInfo {
    cstl::StringDC<char> descr;
    cstl::StringDC<char> title;
    /// With its currency unit.
    cstl::StringDC<char> price;
    cstl::StringDC<char> id;
    float priceNum = 0;
    /// The currency unit alone.
    cstl::StringDC<char> priceLocale;
};

} // namespace monetization

#pragma once

#include "math/Vector.h"

namespace ap {

/// Where a point comes from, is and goes, in pixels.
struct FlightPath {
    /// How far `pixel` lies from the start, as a fraction of the whole way, both measured in UCS. It is not
    /// clamped, and 0 on a path without length.
    float fractionAt(math::Vector2 const& pixel) const;

    math::Vector2 start = math::v2Zero;
    math::Vector2 position = math::v2Zero;
    math::Vector2 finish = math::v2Zero;
};

} // namespace ap

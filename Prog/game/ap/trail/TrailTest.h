#pragma once

#include "game/ap/trail/TrailTestPoint.h"

namespace ap::trail {

/// Shows a red `DynamicRectTrail`.
class TrailTest final : public TrailTestPoint {
public:
    TrailTest(float scale, char const* texture);

    /// Extends the ribbon's tail to this pixel.
    void addPoint(math::Vector2 const& position);
};

} // namespace ap::trail

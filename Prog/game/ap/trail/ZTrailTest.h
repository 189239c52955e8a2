#pragma once

#include "game/ap/trail/TrailTestPoint.h"

namespace ap::trail {

/// Shows a white `ZTrail`, which fades away between the depth factors 1 and 4.
class ZTrailTest final : public TrailTestPoint {
public:
    ZTrailTest(float scale, char const* texture);

    /// Extends the ribbon's tail. The position is stored as it is, so depth draws it towards the centre.
    void addPoint(math::Vector2 const& position, float depthFactor, float alpha);
};

} // namespace ap::trail

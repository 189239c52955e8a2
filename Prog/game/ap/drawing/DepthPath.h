#pragma once

#include "game/ap/FlightPath.h"

namespace cam {
class Camera;
}

namespace ap::drawing {

/// Gives a flight across the screen a depth, which changes steadily from its start to its finish.
struct DepthPath {
    float depthAt(FlightPath const& flight, math::Vector2 const& pixel) const;
    float currentDepth(FlightPath const& flight) const { return depthAt(flight, flight.position); }

    /// How large things look at `depth`, relative to their size at the nearer end of the path.
    float scaleAt(float depth) const;

    /// The point of the camera's own space that shows at this pixel and has the path's depth there.
    math::Vector3 viewPositionAt(FlightPath const& flight, math::Vector2 const& pixel,
                                 cam::Camera const& camera) const;
    /// From the start to the finish, in the camera's own space.
    math::Vector3 travelDirection(FlightPath const& flight, cam::Camera const& camera) const;

    /// 0 up to `startZ`, 1 from `endZ` on, and linear in between.
    float rampAt(float depth) const;

    float startZ;
    float endZ;
};

} // namespace ap::drawing

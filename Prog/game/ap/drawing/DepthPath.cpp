/*
 * Turns a pixel of a flight into a depth, and that depth into a scale, a ramp value or a position
 * before the camera. All of it rests on `depthAt`, which blends `startZ` and `endZ` by the
 * fraction of the flight covered.
 */
#include "game/ap/drawing/DepthPath.h"

#include "cam/Camera.h"
#include "game/ap/screen/ScreenCoordinates.h"

#include <algorithm>

namespace ap::drawing {

float DepthPath::depthAt(FlightPath const& flight, math::Vector2 const& pixel) const {
    return math::lerp(startZ, endZ, flight.fractionAt(pixel));
}

float DepthPath::scaleAt(float depth) const {
    // The smaller depth is the nearer end, whichever way the flight goes.
    return getDepthScale(std::min(startZ, endZ), depth);
}

math::Vector3 DepthPath::viewPositionAt(FlightPath const& flight, math::Vector2 const& pixel,
                                        cam::Camera const& camera) const {
    math::Vector2 const ucs = screenToUCS(pixel);
    math::Vector4 const device(2 * ucs.x - 1, 1 - 2 * ucs.y, 0, 1);
    // Only the direction of this ray matters. It is stretched until it reaches the wanted depth,
    // which is negative in view space: for depth 10 and a `ray.z` of -2, `reach` is 5.
    math::Vector4 const ray = device * math::inverse(camera.getProjection());
    float const z = -depthAt(flight, pixel);
    float const reach = ray.z != 0 ? z / ray.z : 1;
    return {ray.x * reach, ray.y * reach, z};
}

math::Vector3 DepthPath::travelDirection(FlightPath const& flight, cam::Camera const& camera) const {
    return viewPositionAt(flight, flight.finish, camera) - viewPositionAt(flight, flight.start, camera);
}

float DepthPath::rampAt(float depth) const {
    if (depth <= startZ) {
        return 0;
    }
    // From 10 to 30, depth 15 gives 0.25. Equal ends never get to the division, as one of the two
    // tests catches every depth.
    return depth >= endZ ? 1 : (depth - startZ) / (endZ - startZ);
}

} // namespace ap::drawing

#pragma once

#include "math/Matrix.h"

namespace cam {
class Camera;
}
namespace gfx {
class SceneNode;
}

// Screen pixels count from the viewport's top left corner. Unit screen coordinates (UCS) are those divided by
// the viewport's size, which is read at every call. All of these need the graphics device. UI thread only.
namespace ap {

/// In pixels.
math::Vector2 viewportSize();

math::Vector2 screenToUCS(math::Vector2 const& pixel);
math::Vector2 UCSToScreen(math::Vector2 const& point);

/// For the intersection tests that work in three dimensions.
constexpr math::Vector3 inScreenPlane(math::Vector2 const& pixel) {
    return {pixel.x, pixel.y, 0};
}

/// The pixel at which the camera shows a point of the world, clamped to the viewport.
math::Vector2 worldToScreen(math::Vector3 const& point, cam::Camera const& camera);

/// The pixel at which the game camera shows a point that is given relative to a world matrix. Scripts run
/// before that camera starts and after it stops; then this is (0, 0).
math::Vector2 getPosFromNode(math::Matrix43 const& world, math::Vector3 const& point);
/// The same relative to a node, whose world matrix is taken as of its last update.
math::Vector2 getPosFromNode(gfx::SceneNode const& node, math::Vector3 const& point);

/// Like `worldToScreen`, in UCS.
math::Vector2 transformToUCS(math::Vector3 const& point, cam::Camera const& camera);

/// The pixel, clamped to `width` and `height`, and the depth of a point in the camera's own space, where it
/// looks along -Z. A point of depth 0 gives the zero vector.
math::Vector3 projectFromView(cam::Camera const& camera, math::Vector3 const& point, float width,
                              float height);

/// How large the game camera shows a thing at depth `z2`, relative to its size at depth `z1`. 1 where that
/// has no answer.
float getDepthScale(float z1, float z2);

} // namespace ap

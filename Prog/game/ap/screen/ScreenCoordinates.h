#pragma once

#include "math/Matrix.h"

namespace cam {
class Camera;
}

// Screen pixels count from the viewport's top left corner. Unit screen coordinates (UCS) are those divided by
// the viewport's size, which is read at every call. All of these need the graphics device. UI thread only.
namespace ap {

/// In pixels.
math::Vector2 viewportSize();

math::Vector2 screenToUCS(math::Vector2 const& pixel);
math::Vector2 UCSToScreen(math::Vector2 const& point);

/// The pixel at which the camera shows a point of the world, clamped to the viewport.
math::Vector2 worldToScreen(math::Vector3 const& point, cam::Camera const& camera);

/// The pixel at which the game camera shows a point that is given relative to a world matrix.
math::Vector2 getPosFromNode(math::Matrix43 const& world, math::Vector3 const& point);

} // namespace ap

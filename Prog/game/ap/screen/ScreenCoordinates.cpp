#include "game/ap/screen/ScreenCoordinates.h"

#include "game/cam/GameCamera.h"
#include "gfx/rhw/Device.h"

namespace ap {

math::Vector2 viewportSize() {
    gfx::rhw::Viewport const& viewport = gfx::rhw::Device::instance()->getViewport();
    return {static_cast<float>(viewport.width), static_cast<float>(viewport.height)};
}

math::Vector2 screenToUCS(math::Vector2 const& pixel) {
    math::Vector2 const size = viewportSize();
    return {pixel.x / size.x, pixel.y / size.y};
}

math::Vector2 UCSToScreen(math::Vector2 const& point) {
    return point * viewportSize();
}

math::Vector2 worldToScreen(math::Vector3 const& point, cam::Camera const& camera) {
    math::Vector2 const size = viewportSize();
    math::Vector3 const projected = camera.projectToScreen(point, size.x, size.y);
    return {projected.x, projected.y};
}

math::Vector2 getPosFromNode(math::Matrix43 const& world, math::Vector3 const& point) {
    return worldToScreen(math::transformPoint(point, world), *cam::GameCamera::instance()->getCamera());
}

} // namespace ap

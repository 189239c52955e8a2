/*
 * Converts between pixels, UCS, world points and the camera's own space. World points reach the
 * screen through the camera's `projectToScreen`; points in camera space go through
 * `projectFromView`, which applies the projection matrix itself and keeps the depth.
 * `getPosFromNode` copes with a missing game camera, but `getDepthScale` needs one to be running.
 */
#include "game/ap/screen/ScreenCoordinates.h"

#include "game/cam/GameCamera.h"
#include "gfx/SceneNode.h"
#include "gfx/rhw/Device.h"

namespace ap {
namespace {

/// Half the width of the segment by which sizes are compared, relative to its first depth.
constexpr float probeHalfWidth = 0.1f;

/// NaN gives 0.
float clampToExtent(float value, float extent) {
    return value > 0 ? std::min(value, extent) : 0;
}

} // namespace

math::Vector2 viewportSize() {
    gfx::rhw::Viewport const& viewport = gfx::rhw::Device::instance()->getViewport();
    return {static_cast<float>(viewport.width), static_cast<float>(viewport.height)};
}

// On a viewport of 800 by 600, the pixel (400, 150) becomes (0.5, 0.25).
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
    cam::GameCamera* const game = cam::GameCamera::instance();
    return game ? worldToScreen(math::transformPoint(point, world), *game->getCamera()) : math::v2Zero;
}

math::Vector2 getPosFromNode(gfx::SceneNode const& node, math::Vector3 const& point) {
    return getPosFromNode(node.getWorldMatrix(), point);
}

math::Vector2 transformToUCS(math::Vector3 const& point, cam::Camera const& camera) {
    return screenToUCS(worldToScreen(point, camera));
}

math::Vector3 projectFromView(cam::Camera const& camera, math::Vector3 const& point, float width,
                              float height) {
    if (point.z == 0) {
        return math::vZero;
    }
    // Dividing by the depth first leaves device coordinates after the product.
    math::Vector4 const device = math::withW(point, 1) / -point.z * camera.getProjection();
    // Device coordinates run from -1 to 1 with y upwards, pixels from 0 with y downwards, so y is
    // flipped. Device (0, 0.5) on 800 by 600 becomes the pixel (400, 150).
    return {clampToExtent((device.x + 1) * 0.5f * width, width),
            clampToExtent((1 - device.y) * 0.5f * height, height), -point.z};
}

// Projects the same horizontal segment at both depths and divides the widths. Both arguments are z
// values in camera space, negative in front: under a perspective projection, going from -10 to -20
// gives about 0.5. The projected ends are clamped to the screen, which also limits the scale of a
// thing very close to the camera.
float getDepthScale(float z1, float z2) {
    cam::Camera const& camera = *cam::GameCamera::instance()->getCamera();
    math::Vector2 const size = viewportSize();
    float const halfWidth = probeHalfWidth * z1;
    auto const widthAt = [&](float z) {
        return math::distance(projectFromView(camera, {-halfWidth, 0, z}, size.x, size.y),
                              projectFromView(camera, {halfWidth, 0, z}, size.x, size.y));
    };
    float const scale = widthAt(z2) / widthAt(z1);
    // A `z1` of 0 divides 0 by 0, which `isfinite` catches. A `z2` of 0 would pass as a finite
    // scale of 0, so it has a test of its own.
    return z2 != 0 && std::isfinite(scale) ? scale : 1;
}

} // namespace ap

/*
 * Draws lines, ellipses and rectangles given in unit coordinates. Outlines become points in clip
 * space, which `Wire` draws with an identity matrix, while filled rectangles go to the HUD
 * renderer. `viewportSize` serves the callers that convert pixels or keep proportions.
 */
#include "gmd/ScreenShapes.h"

#include "gfx/rhw/Device.h"
#include "gmd/AngleTable.h"
#include "gmd/Wire.h"
#include "rend/FastHUDRenderer.h"

namespace gmd {
namespace {

constexpr bool onTop = true;

// Maps 0 to 1 onto -1 to 1 and turns y round, as it grows downwards on the screen: (0, 0) becomes
// (-1, 1) and (1, 0.75) becomes (1, -0.5).
math::Vector3 toClipSpace(float x, float y) {
    return {2 * x - 1, 1 - 2 * y, 0.5f};
}

} // namespace

math::Vector2 viewportSize() {
    gfx::rhw::Device const* const device = gfx::rhw::Device::instance();
    if (!device) {
        return math::v2Zero;
    }
    return {static_cast<float>(device->getViewport().width),
            static_cast<float>(device->getViewport().height)};
}

void drawUcsLine(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color) {
    Wire wire(color);
    wire.add({toClipSpace(from.x, from.y), toClipSpace(to.x, to.y)});
    wire.drawList(math::m44Identity, onTop);
}

void drawUcsEllipse(math::Vector2 const& centre, math::Vector2 const& radii, gfx::Argb color) {
    Wire wire(color);
    // One point more than a turn has steps, because the strip must come back to its first point to
    // close. It begins at the top and goes clockwise.
    for (int step = 0; step <= stepsPerTurn; ++step) {
        wire.add(toClipSpace(centre.x + radii.x * sineOfStep(step), centre.y - radii.y * cosineOfStep(step)));
    }
    wire.drawStrip(math::m44Identity, onTop);
}

void drawUcsRectangle(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color) {
    math::Vector3 const first = toClipSpace(from.x, from.y);
    math::Vector3 const below = toClipSpace(from.x, to.y);
    math::Vector3 const beside = toClipSpace(to.x, from.y);
    math::Vector3 const opposite = toClipSpace(to.x, to.y);
    Wire wire(color);
    // Pairs of ends, one for each edge: left, top, bottom, right.
    wire.add({first, below, first, beside, below, opposite, beside, opposite});
    wire.drawList(math::m44Identity, onTop);
}

void fillUcsRectangle(math::Vector2 const& from, math::Vector2 const& to, gfx::Argb color) {
    using Vertex = rend::FastHUDRenderer::Vertex;
    Vertex const first{from.x, from.y, 0, 0};
    Vertex const opposite{to.x, to.y, 0, 0};
    // Two triangles that share the diagonal from `first` to `opposite`.
    Vertex const triangles[] = {first, {from.x, to.y, 0, 0}, opposite, first, opposite, {to.x, from.y, 0, 0}};
    rend::FastHUDRenderer& hud = *rend::FastHUDRenderer::instance();
    hud.drawTriangles(triangles, std::size(triangles), color, nullptr, 0);
    hud.flush();
}

} // namespace gmd

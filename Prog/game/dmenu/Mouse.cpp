/*
 * Supplies the pointer that works the menus, and paints an arrow for it where the platform shows
 * none. `AutoMouse` picks its source once, when it is made, and passes all questions on to it.
 * `SingleFrontMouse` compares the buttons of its source with those of the update before.
 */
#include "game/dmenu/Mouse.h"

#include "game/dmenu/Painting.h"
#include "game/inp/Manager.h"
#include "rend/FastHUDRenderer.h"

#include <algorithm>

namespace dmenu {
namespace {

bool queryPointer(math::Vector2* position, uint32_t* buttons) {
    inp::Manager const* const manager = inp::Manager::instance();
    return manager && manager->queryPointer(position, buttons);
}

struct CursorTriangle {
    gfx::Argb color;
    /// From the tip.
    math::Vector2 corners[3];
};

constexpr gfx::Argb outlineColor = 0xFF000000;

// The white triangles come last, so that they cover the middle of the black ones and leave an
// outline.
constexpr CursorTriangle cursorShape[] = {
    {outlineColor, {{0, 0}, {0, 30}, {7.5f, 22.5f}}},
    {outlineColor, {{0, 0}, {30, 30}, {7.5f, 22.5f}}},
    {gfx::opaqueWhite, {{2, 6}, {2, 26}, {7.5f, 20.5f}}},
    {gfx::opaqueWhite, {{2, 6}, {22, 26}, {7.5f, 20.5f}}},
};

} // namespace

InternalMouse::InternalMouse() : _screen(getScreenSize()) {}

void InternalMouse::update(float) {
    uint32_t firstButton = 0;
    // Any nonzero answer counts as the first button, and a failed query as no press.
    _buttons = {queryPointer(&_raw, &firstButton) && firstButton != 0};
}

WindowsMouse::WindowsMouse() : _screen(getScreenSize()) {}

AutoMouse::AutoMouse() {
    // Both are null because only the presence of a pointer matters here.
    if (queryPointer(nullptr, nullptr)) {
        _source = std::make_unique<InternalMouse>();
    } else {
        _source = std::make_unique<WindowsMouse>();
    }
}

void SingleFrontMouse::update(float) {
    Buttons const now = _source.getButtons();
    for (size_t button = 0; button < now.size(); ++button) {
        // A button held for three updates gives true, false, false. A second update in the same
        // frame would end the press early.
        _front[button] = now[button] && !_previous[button];
    }
    _previous = now;
}

void MouseCursor::draw() const {
    if (!visible || mouse->hasSystemCursor()) {
        return;
    }
    math::Vector2 const tip = mouse->getPosition();
    for (CursorTriangle const& triangle : cursorShape) {
        rend::FastHUDRenderer::Vertex vertices[3];
        std::ranges::transform(triangle.corners, vertices, [tip](math::Vector2 corner) {
            return rend::FastHUDRenderer::Vertex{tip.x + corner.x, tip.y + corner.y, 0, 0};
        });
        rend::FastHUDRenderer::instance()->drawScreenTriangles(vertices, std::size(vertices), triangle.color,
                                                               nullptr, 0);
    }
}

} // namespace dmenu

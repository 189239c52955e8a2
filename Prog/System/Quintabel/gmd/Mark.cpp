/*
 * Draws a label of several lines at the screen position of a world point. The setters change text
 * and font under the draw lock; `draw` projects the point anew in each frame and goes on by one
 * line step after each line. Without a font or a text it draws nothing.
 */
#include "gmd/Mark.h"

#include "cam/Camera.h"
#include "cstl/StringView.h"
#include "font3/DrawText.h"
#include "gmd/CreateFont.h"
#include "gmd/ScreenShapes.h"

#include <algorithm>

namespace gmd {

Mark* Mark::text(char const* text) {
    DrawLock const lock;
    // First, so that the new text may take the room of the old one.
    _text = {};
    _text = mem::PoolArray<char>(pool(), cstl::stringLength(text));
    std::copy_n(text, _text.size(), _text.data());
    return this;
}

Mark* Mark::font(char const* name) {
    if (font3::BaseFont* const font = createFont(name, "Mark")) {
        DrawLock const lock;
        _font.reset(font);
    }
    return this;
}

void Mark::draw(cam::Camera* camera) {
    font3::BaseFont* const font = _font.get();
    if (!font || _text.empty()) {
        return;
    }
    math::Vector2 const viewport = viewportSize();
    math::Vector3 pen = camera->projectToScreen(_point, viewport.x, viewport.y);
    font->setUserScale(_size);
    float const lineStep = font->totalScale() * (font->getAscent() + font->getDescent());

    std::string_view rest(_text.data(), _text.size());
    for (int line = 0; line < maxLines && !rest.empty(); ++line) {
        // Without a line break `find` gives the largest size_t, which is cut to the length of the
        // rest. For "ab", a break and "cd", this draws 2 characters and drops 3, then draws 2 and
        // drops 2.
        size_t const length = std::min(rest.find('\n'), rest.size());
        font3::drawText(font, rest.data(), pen.x, pen.y, _color, static_cast<int>(length));
        rest.remove_prefix(std::min(length + 1, rest.size()));
        pen.y += lineStep;
    }
}

} // namespace gmd

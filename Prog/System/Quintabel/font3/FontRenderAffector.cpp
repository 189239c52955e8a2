/*
 * Runs a quad through one link of a renderer chain: `render` asks `getMode` what to do, and then
 * forwards the quad, forwards a changed copy, or ends its way there. The caller's quad is never
 * altered. Translation and clipping work from their public settings alone, while recolouring also
 * remembers its place in the table from one quad to the next.
 */
#include "font3/FontRenderAffector.h"

#include <algorithm>

namespace font3 {
namespace {

/// One axis of a quad: its two edges, and the texture coordinates there.
struct Extent {
    // Interpolates between the edges: with edges 10 and 20 and coordinates 0 and 0.5, position 15
    // gives 0.25. The two early returns also keep an extent of no width from dividing by zero.
    float textureAt(float position) const {
        if (position <= start) {
            return textureStart;
        }
        if (position >= end) {
            return textureEnd;
        }
        return textureStart + (textureEnd - textureStart) * (position - start) / (end - start);
    }

    // Trimming that same extent to 15 and 40 gives edges 15 and 20 with coordinates 0.25 and 0.5.
    Extent trimmedTo(float low, float high) const {
        return {std::max(start, low), std::min(end, high), textureAt(low), textureAt(high)};
    }

    float start, end, textureStart, textureEnd;
};

} // namespace

void FontRenderAffector::render(GlyphQuad const& quad) {
    switch (getMode(quad)) {
    case Mode::Pass:
        _next.render(quad);
        break;
    case Mode::Affect: {
        GlyphQuad copy = quad;
        affect(copy);
        _next.render(copy);
        break;
    }
    case Mode::Drop:
        break;
    }
}

void FontTranslationRenderAffector::affect(GlyphQuad& quad) {
    for (GlyphQuad::Vertex& vertex : quad.vertices) {
        vertex.x += x;
        vertex.y += y;
    }
    // Replaces the depth that the quad came with, whereas the position is added to.
    quad.depth = depth;
}

// Edges that merely touch count as meeting, so such a quad isn't dropped.
FontRenderAffector::Mode FontClipRenderAffector::getMode(GlyphQuad const& quad) const {
    Rect const glyph = quad.bounds();
    bool const meets = glyph.left <= box.right && box.left <= glyph.right && glyph.top <= box.bottom &&
                       box.top <= glyph.bottom;
    if (!meets) {
        return Mode::Drop;
    }
    bool const isInside = box.left <= glyph.left && glyph.right <= box.right && box.top <= glyph.top &&
                          glyph.bottom <= box.bottom;
    return isInside ? Mode::Pass : Mode::Affect;
}

// Reads only three corners, which is enough for an upright quad. It relies on `getMode` having
// dropped quads outside the box, as their trimmed end would come before their start.
void FontClipRenderAffector::affect(GlyphQuad& quad) {
    auto& [topLeft, topRight, bottomRight, bottomLeft] = quad.vertices;
    Extent const across = Extent{topLeft.x, topRight.x, topLeft.u, topRight.u}.trimmedTo(box.left, box.right);
    Extent const down =
        Extent{topLeft.y, bottomLeft.y, topLeft.v, bottomLeft.v}.trimmedTo(box.top, box.bottom);
    topLeft = {across.start, down.start, across.textureStart, down.textureStart};
    topRight = {across.end, down.start, across.textureEnd, down.textureStart};
    bottomRight = {across.end, down.end, across.textureEnd, down.textureEnd};
    bottomLeft = {across.start, down.end, across.textureStart, down.textureEnd};
}

void FontCustomRecolorRenderAffector::affect(GlyphQuad& quad) {
    if (_passed > table.size() || (_passed > 0 && quad.index < table[_passed - 1].charIndex)) {
        _passed = 0;
    }
    // An entry takes effect after its own character. For a text walked from its beginning, entries
    // at 3 and 7 leave characters 0 to 3 with `color`, give 4 to 7 the first entry's colour, and
    // the rest the second's.
    while (_passed < table.size() && table[_passed].charIndex < quad.index) {
        ++_passed;
    }
    quad.color = _passed == 0 ? color : table[_passed - 1].color;
}

} // namespace font3

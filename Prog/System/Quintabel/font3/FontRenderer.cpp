/*
 * Grows a box from the quad's first corner, because one that began as a zero `Rect` would take in
 * the origin too.
 */
#include "font3/FontRenderer.h"

#include <algorithm>

namespace font3 {

Rect GlyphQuad::bounds() const {
    Rect box{vertices[0].x, vertices[0].y, vertices[0].x, vertices[0].y};
    for (Vertex const& vertex : vertices) {
        box = {std::min(box.left, vertex.x), std::min(box.top, vertex.y), std::max(box.right, vertex.x),
               std::max(box.bottom, vertex.y)};
    }
    return box;
}

} // namespace font3

#include "font3/FontFastHudRenderer.h"

namespace font3 {

constinit FontFastHudRenderer FontFastHudRenderer::_inst;

void FontFastHudRenderer::render(GlyphQuad const& quad) {
    constexpr float inFront = 0;
    rend::FastHUDRenderer::instance()->drawScreenTriangles(quad.vertices, GlyphQuad::CornerCount, quad.color,
                                                           quad.texture, inFront);
    _drawn.render(quad);
}

} // namespace font3

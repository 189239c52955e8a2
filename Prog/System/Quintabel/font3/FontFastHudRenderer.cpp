/*
 * Sends a glyph quad to the HUD renderer, then feeds the same quad to the calculator behind
 * `drawnBounds`.
 */
#include "font3/FontFastHudRenderer.h"

namespace font3 {

constinit FontFastHudRenderer FontFastHudRenderer::_inst;

void FontFastHudRenderer::render(GlyphQuad const& quad) {
    rend::FastHUDRenderer::instance()->drawScreenTriangles(quad.vertices, GlyphQuad::CornerCount, quad.color,
                                                           quad.texture, quad.depth);
    _drawn.render(quad);
}

} // namespace font3

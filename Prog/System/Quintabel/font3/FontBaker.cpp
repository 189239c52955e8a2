#include "font3/FontBaker.h"

#include "font3/FontFastHudRenderer.h"
#include "font3/FontLibrary.h"
#include "font3/LogChannel.h"
#include "ovs/Log.h"

namespace font3 {
namespace {

/// The spare room that is not worth an allocation.
constexpr uint32_t toleratedSlack = 16;

} // namespace

void FontBaker::reset(uint32_t capacity) {
    _indexBase = 0;
    _quads.clear();
    uint32_t const present = _quads.capacity();
    bool const fits = capacity != 0 && capacity <= present && present - capacity <= toleratedSlack;
    if (capacity == keepCapacity || fits) {
        return;
    }
    if (!_quads.setCapacity(capacity, FontLibrary::configuration().pool)) {
        OVS_LOG_ERROR(formatterLogChannel)
            << "FontBaker: not enough memory: glyphs, trying to keep current size available: " << present;
    }
}

void FontBaker::render(GlyphQuad const& quad) {
    if (GlyphQuad* const copy = _quads.emplace_back(quad)) {
        copy->index += _indexBase;
    }
}

void FontBaker::draw(FontRenderer* renderer) {
    FontFastHudRenderer& screen = FontFastHudRenderer::_inst;
    FontRenderer& first = renderer ? *renderer : screen;
    screen.resetDrawnBounds();
    for (GlyphQuad const& quad : _quads) {
        first.render(quad);
    }
    _bounds = screen.drawnBounds();
}

} // namespace font3

/*
 * Loads lists of triangles and draws them through the HUD renderer. After loading, _PostCreator
 * fits the vertices to their texture where the record asks for it. render then takes an instance's
 * texture override from the state block, skips lists whose bounding box misses the clip, and hands
 * the rest to _renderList, which transforms them piece by piece and reports named shapes to the
 * hit tester. An override wins over what _textureOf gives.
 */
#include "swf/Shape.h"

#include "datacompile/AutoRegister.h"
#include "datamng/LoadFile.h"
#include "gfx/tex/Texture.h"
#include "swf/FlashInstance.h"
#include "swf/RenderContext.h"
#include "swf/TextureFit.h"
#include "swf/prick/Pricker.h"

#include <cmath>

DATACOMPILE_REGISTER(swf::Shape);
DATACOMPILE_REGISTER(swf::Shape::SimpleShape);
DATACOMPILE_REGISTER(swf::Shape::Texture);
DATACOMPILE_REGISTER(swf::Shape::Vertex);

namespace swf {
namespace {

using HudVertex = rend::FastHUDRenderer::Vertex;

/// Whole triangles, and no more than the HUD renderer reports the pixel positions of.
constexpr size_t verticesPerPiece = rend::FastHUDRenderer::chunkVertices / 3 * 3;

HudVertex transformed(Shape::Vertex const& vertex, Matrix const& matrix) {
    return {matrix.mapX(vertex.x, vertex.y), matrix.mapY(vertex.x, vertex.y), vertex.u, vertex.v};
}

/// Whether the box around the vertices at least touches the clip rectangle. Never without vertices.
bool mayBeVisible(std::span<Shape::Vertex const> vertices, RenderContext const& context) {
    // The box starts inside out, so the first vertex sets all four sides, and without vertices no
    // comparison with the clip can hold.
    ScreenRect box{INFINITY, INFINITY, -INFINITY, -INFINITY};
    for (Shape::Vertex const& vertex : vertices) {
        HudVertex const point = transformed(vertex, context.transform);
        box = {std::min(box.x0, point.x), std::min(box.y0, point.y), std::max(box.x1, point.x),
               std::max(box.y1, point.y)};
    }
    ScreenRect const& clip = context.clip;
    // Touching counts: with clip.x1 at 1, a box from 1 to 1.2 is kept and one from 1.01 is
    // dropped.
    return clip.x0 <= box.x1 && clip.x1 >= box.x0 && clip.y0 <= box.y1 && clip.y1 >= box.y0;
}

} // namespace

Shape::Vertex::Vertex(datacompile::Input& in) {
    in.record(this);
}

Shape::Texture::Texture(datacompile::Input& in) : file(in) {
    in.record(this);
}

Shape::SimpleShape::SimpleShape(datacompile::Input& in) {
    in.relocate(texture);
    // The product needs 64 bits: in 32, 1431655766 triangles would wrap around to 2 vertices.
    in.relocateArray(vertices, uint64_t{3} * triangleCount);
    in.record(this);
}

void Shape::SimpleShape::_PostCreator() {
    if (!texture || !texture->fit || texture->file.isNull()) {
        return;
    }
    if (!texture->file.getChecked()) {
        // The record's own reference keeps what this loads.
        datamng::loadFile<gfx::tex::Texture>(texture->file.getFileName());
    }
    if (gfx::tex::Texture const* const picture = texture->file.getChecked()) {
        fitToTexture(getVertices(), *texture, picture->getWidth(), picture->getHeight());
    }
}

Shape::Shape(datacompile::Input& in) : Charaster(in) {
    in.relocateArray(shapes, count);
    in.record(this);
}

gfx::tex::Texture* Shape::getTextureOverride(StateBlock state) const {
    // The slot holds a null pointer until an override is set. A texture destroyed since then also
    // reads as null, and the lists fall back to their own.
    TextureOverride const* const handle = state.at<TextureOverride*>(stateOffset);
    return handle ? handle->get() : nullptr;
}

void Shape::setTextureOverride(StateBlock state, gfx::tex::Texture* texture) const {
    TextureOverride*& handle = state.at<TextureOverride*>(stateOffset);
    if (!texture) {
        // Emptying the slot as well keeps a later call from reaching a destroyed handle.
        mem::destroy(mem::defaultPool(), std::exchange(handle, nullptr));
    } else if (handle) {
        *handle = texture;
    } else {
        handle = mem::create<TextureOverride>(mem::defaultPool(), texture);
    }
}

gfx::tex::Texture* Shape::_textureOf(SimpleShape const& list) const {
    return list.texture ? list.texture->file.getChecked() : nullptr;
}

void Shape::render(StateBlock state, RenderContext const& context) const {
    gfx::tex::Texture* const textureOverride = getTextureOverride(state);
    for (SimpleShape const& list : getLists()) {
        if (mayBeVisible(list.getVertices(), context)) {
            _renderList(list, textureOverride ? textureOverride : _textureOf(list), context);
        }
    }
}

void Shape::_renderList(SimpleShape const& list, gfx::tex::Texture* texture,
                        RenderContext const& context) const {
    prick::Pricker* const hitTester =
        name && context.instance.getCheckInput() ? prick::Pricker::instance() : nullptr;
    HudVertex piece[verticesPerPiece];
    // Each piece holds whole triangles, as the vertex count is a multiple of three. If a piece
    // took 99 vertices, 210 would go out as 99, 99 and 12.
    for (std::span<Vertex const> rest = list.getVertices(); !rest.empty();) {
        size_t const size = std::min(rest.size(), verticesPerPiece);
        for (size_t index = 0; index < size; ++index) {
            piece[index] = transformed(rest[index], context.transform);
        }
        context.hud.drawTriangles(piece, static_cast<uint32_t>(size), list.color, texture, context.depth);
        // getLastVertices covers only the latest draw, so each piece is recorded before the next
        // one is drawn.
        if (hitTester) {
            hitTester->record(context.instance, *this, context.hud.getLastVertices(), context.depth);
        }
        rest = rest.subspan(size);
    }
}

} // namespace swf

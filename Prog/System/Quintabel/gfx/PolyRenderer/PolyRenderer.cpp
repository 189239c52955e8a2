/*
 * Draws vertices that the caller holds in memory straight away, without queueing them. A screen
 * rectangle becomes a fan of four vertices and takes the same path as other polygons: apply the
 * material, describe the vertices by the shared layout, draw. The default material is made once,
 * in the constructor, and stands in whenever the caller passes null.
 */
#include "gfx/PolyRenderer/PolyRenderer.h"

#include "gfx/ShaderManager.h"
#include "gfx/geo/ios/VertexBufferObject.h"

namespace gfx {

namespace oes20 = ios::oes20;

PolyRenderer::PolyRenderer(crt::InitStatus& status)
    : _material(ShaderManager::createMaterial("PolyRenderer")) {
    if (!_material) {
        return;
    }
    _material->setMatrices(_material->getValidIndex("Transform"), &math::m44Identity, 1);
    _layout.addAttribute(geo::Position, 0, geo::Float3);
    _layout.addAttribute(geo::Color, 0, geo::PackedColor);
    _layout.addAttribute(geo::Texcoord, 0, geo::Float2);
    status.setSucceeded();
}

void PolyRenderer::draw(Vertex const* vertices, uint32_t count, Primitive primitive,
                        Material const* material) {
    using enum oes20::Topology;
    // Indexed by Primitive, so the order must match that enum.
    constexpr oes20::Topology topologies[] = {Triangles, TriangleStrip, TriangleFan, Points};
    oes20::Lock const lock;
    // An empty list or a material that can't be applied draws nothing.
    if (count != 0 && (material ? *material : *_material).apply()) {
        geo::ios::VertexBufferObject const source(_layout, vertices);
        oes20::setVertexObject(&source);
        oes20::drawVertices(topologies[primitive], count);
    }
}

void PolyRenderer::drawScreenRect(Material const* material, Argb color, float left, float top, float right,
                                  float bottom, float uLeft, float vTop, float uRight, float vBottom) {
    auto const corner = [color](float x, float y, float u, float v) {
        // Turns fractions with y down into clip space with y up: (0, 0) becomes (-1, 1), and (1,
        // 0.25) becomes (1, 0.5).
        return Vertex{2 * x - 1, 1 - 2 * y, 0, color, u, v};
    };
    // Counter-clockwise, so that it survives the default culling.
    Vertex const corners[] = {corner(left, top, uLeft, vTop), corner(left, bottom, uLeft, vBottom),
                              corner(right, bottom, uRight, vBottom), corner(right, top, uRight, vTop)};
    draw(corners, std::size(corners), TriangleFan, material);
}

} // namespace gfx

/*
 * Draws lines straight from the caller's array, with one material made at construction. Without
 * that material the constructor returns before it reports success, and `draw` relies on having it.
 */
#include "gfx/LineRenderer/LineRenderer.h"

#include "gfx/ShaderManager.h"
#include "gfx/geo/ios/VertexBufferObject.h"

namespace gfx {

namespace oes20 = ios::oes20;

LineRenderer::LineRenderer(crt::InitStatus& status)
    : _material(ShaderManager::createMaterial("LineRenderer")) {
    if (!_material) {
        return;
    }
    _transformIndex = _material->getValidIndex("Transform");
    _material->renderState().blend = blendAlpha;
    // The attributes mirror `Vertex`, three floats and then a packed colour, because `draw` passes
    // the array as it is.
    _layout.addAttribute(geo::Position, 0, geo::Float3);
    _layout.addAttribute(geo::Color, 0, geo::PackedColor);
    status.setSucceeded();
}

void LineRenderer::draw(Vertex const* vertices, uint32_t count, Kind kind, math::Matrix44 const& transform,
                        bool onTop) {
    oes20::Lock const lock;
    _material->setMatrices(_transformIndex, &transform, 1);
    // Set on each call, or the previous call's choice would linger in the material.
    _material->renderState().depth = onTop ? depthOff : depthReadWrite;
    if (count != 0 && _material->apply()) {
        geo::ios::VertexBufferObject const source(_layout, vertices);
        oes20::setVertexObject(&source);
        oes20::drawVertices(kind == Strip ? oes20::Topology::LineStrip : oes20::Topology::Lines, count);
    }
}

} // namespace gfx

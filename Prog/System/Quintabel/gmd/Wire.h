#pragma once

#include "gfx/LineRenderer/LineRenderer.h"
#include "ovs/Fatal.h"

namespace gmd {

/// Gathers the vertices of one line drawing, on the stack.
class Wire {
public:
    /// Enough for the largest shape, the ellipsoid.
    static constexpr uint32_t capacity = 312;

    explicit Wire(gfx::Argb color) : _color(color) {}

    void add(math::Vector3 const& point, gfx::Argb color) {
        OVS_ASSERT(_count < capacity);
        _vertices[_count++] = {point.x, point.y, point.z, color};
    }

    void add(math::Vector3 const& point) { add(point, _color); }

    void add(std::initializer_list<math::Vector3> points) {
        for (math::Vector3 const& point : points) {
            add(point);
        }
    }

    /// Each pair of vertices is a line.
    void drawList(math::Matrix44 const& toClipSpace, bool onTop) const {
        _draw(gfx::LineRenderer::List, toClipSpace, onTop);
    }

    /// One line runs through all vertices.
    void drawStrip(math::Matrix44 const& toClipSpace, bool onTop) const {
        _draw(gfx::LineRenderer::Strip, toClipSpace, onTop);
    }

private:
    void _draw(gfx::LineRenderer::Kind kind, math::Matrix44 const& toClipSpace, bool onTop) const {
        if (gfx::LineRenderer* const renderer = gfx::LineRenderer::instance()) {
            renderer->draw(_vertices, _count, kind, toClipSpace, onTop);
        }
    }

    gfx::Argb _color;
    uint32_t _count = 0;
    gfx::LineRenderer::Vertex _vertices[capacity];
};

} // namespace gmd

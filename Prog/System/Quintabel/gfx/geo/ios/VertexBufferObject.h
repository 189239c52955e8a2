#pragma once

#include "gfx/geo/VertexLayout.h"
#include "gfx/ios/oes20.h"

namespace gfx::geo::ios {

/// Says where a draw call finds its vertices; see `oes20::setVertexObject`. It owns nothing and costs nothing
/// to make. The layout must outlive it.
class VertexBufferObject {
public:
    using Name = gfx::ios::oes20::Name;

    VertexBufferObject(VertexLayout const& layout, Name vertexBuffer, Name indexBuffer)
        : _layout(&layout), _vertexBuffer(vertexBuffer), _indexBuffer(indexBuffer) {}

    /// Vertices in the caller's memory, which GL copies during the draw call.
    VertexBufferObject(VertexLayout const& layout, void const* vertices)
        : _layout(&layout), _memory(vertices) {}

    /// Binds both buffers and points the attributes into them. Gives the mask of their locations.
    uint32_t bind() const;

private:
    VertexLayout const* _layout;
    Name _vertexBuffer = 0;
    Name _indexBuffer = 0;
    void const* _memory = nullptr;
};

/// The GL location that every program gives this attribute.
uint32_t attributeLocation(Semantic semantic, uint32_t set);

} // namespace gfx::geo::ios

#pragma once

#include "gfx/ResourceUnloader.h"
#include "gfx/geo/Buffer.h"
#include "gfx/geo/VertexLayout.h"

#include <vector>

namespace gfx {

/// Vertices that the program rewrites as it goes. They survive the background. UI thread.
class DynamicObject final : private IUnloadableResource {
public:
    enum Primitive : uint32_t { Triangles, TriangleFan, TriangleStrip, Points };

    DynamicObject(uint32_t vertexBytes, Primitive primitive);
    ~DynamicObject();

    /// Forgets the vertices.
    void setVertexLayout(geo::VertexLayout const& layout);

    /// The storage, for the caller to write into; null while it is locked already.
    void* lockVertices();
    /// Uploads the first `vertexCount` vertices, or as many as the storage holds.
    void unlockVertices(uint32_t vertexCount);
    uint32_t getVertexCount() const { return _vertexCount; }

    /// With whatever material has been applied.
    void draw() const;

private:
    int unload() override;
    int reload() override;
    void _upload();

    Primitive _primitive;
    geo::VertexLayout _layout;
    std::vector<std::byte> _storage;
    geo::Buffer _buffer{geo::Buffer::Vertices};
    uint32_t _vertexCount = 0;
    bool _isLocked = false;
};

} // namespace gfx

#pragma once

#include "cstl/ArrayDynamicBase.h"
#include "gfx/ResourceUnloader.h"
#include "gfx/geo/Buffer.h"
#include "gfx/geo/VertexLayout.h"
#include "math/Bounds.h"

namespace gfx::geo {

/// Indexed triangles in a data image. The instances of a mesh share them.
class Geometry final : public IUnloadableResource {
public:
    explicit Geometry(datacompile::Input& in);

    /// With whatever material has been applied.
    void draw() const;

    int unload() override;
    int reload() override;

    /// Image hooks.
    bool _Validator() const;
    void _PostCreator();
    void _Destructor();

    /// In the space of the node that carries it.
    math::AABB bounds;
    /// In a union, so that building the object leaves the stored layout alone.
    union {
        VertexLayout layout;
    };
    cstl::ArrayDynamicBase<std::byte> vertices;
    cstl::ArrayDynamicBase<uint16_t> indices;

private:
    Buffer _vertexBuffer{Buffer::Vertices};
    Buffer _indexBuffer{Buffer::Indices};
};

} // namespace gfx::geo

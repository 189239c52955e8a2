#pragma once

#include "gfx/Material.h"
#include "gfx/ResourceUnloader.h"
#include "gfx/geo/Buffer.h"
#include "gfx/geo/VertexLayout.h"
#include "mem/PoolArray.h"
#include "part/render/Renderer.h"
#include "part/render/renderers/ParticleVertex.h"

namespace part::ios {

/// Draws quads that face the screen, with one upload and one call for each `draw`. It needs the graphics
/// device, and gives up its GL buffers in the background.
class ScreenAlignedRenderer final : public Renderer, private gfx::IUnloadableResource {
public:
    /// What 16-bit indices can reach.
    static constexpr uint32_t largestCapacity = 16384;

    /// `capacity` is the number of quads in a frame. Null stands for the built-in shader.
    explicit ScreenAlignedRenderer(uint32_t capacity, gfx::Shader* shader = nullptr);
    ~ScreenAlignedRenderer() override;

    void begin() override;
    void beginBatch(cam::Camera const&) override {}
    std::span<ParticleQuad> append(uint32_t count) override;
    void endBatch() override {}
    void draw(uint32_t first, uint32_t count, cam::Camera const& camera) override;
    uint32_t getParticleCount() const override { return _count; }
    gfx::Material* getMaterial() const override { return _material.get(); }

    /// What the latest `draw` handed to GL.
    std::span<ParticleVertex const> lastVertices() const { return _staging.span().first(_stagedVertices); }

private:
    /// Frames use them in turn, so that an upload never waits for GL to finish with the frames before.
    static constexpr uint32_t vertexBufferCount = 3;

    int unload() override;
    int reload() override;
    void _createMaterial(gfx::Shader* shader);
    uint32_t _capacity() const;

    gfx::geo::VertexLayout _vertexLayout;
    gfx::geo::Buffer _indexBuffer{gfx::geo::Buffer::Indices};
    gfx::geo::Buffer _vertexBuffers[vertexBufferCount];
    uint32_t _current = 0;
    std::unique_ptr<gfx::Material> _material;

    mem::PoolArray<ParticleQuad> _records;
    mem::PoolArray<ParticleVertex> _staging;
    uint32_t _count = 0;
    /// The frame before left no room, which has been logged.
    bool _wasFull = false;
    uint32_t _stagedVertices = 0;
    /// The quads that this frame has put into the current vertex buffer.
    uint32_t _uploaded = 0;
};

} // namespace part::ios

#pragma once

#include "cstl/TypeId.h"
#include "part/ParticleQuad.h"

#include <span>

namespace cam {
class Camera;
}

namespace gfx {
class Material;
}

namespace part {

/// Collects the quads of a frame and draws them, all with one material. In a frame that has particles:
/// `begin`, `beginBatch`, `append`, `endBatch`, `draw`. UI thread only.
class Renderer {
public:
    static constexpr char const* textureParameter = "ParticleTexture";

    virtual ~Renderer() = default;

    /// Forgets the quads of the frame before.
    virtual void begin() = 0;

    virtual void beginBatch(cam::Camera const& camera) = 0;
    /// Room for `count` more quads, or for as many as still fit. The caller fills all of it.
    virtual std::span<ParticleQuad> append(uint32_t count) = 0;
    virtual void endBatch() = 0;

    /// Draws `count` of the frame's quads, in their order.
    virtual void draw(uint32_t first, uint32_t count, cam::Camera const& camera) = 0;

    virtual uint32_t getParticleCount() const = 0;
    /// Null when the shader is missing; then nothing is drawn.
    virtual gfx::Material* getMaterial() const = 0;

    rtti::TypeId typeId() const { return rtti::typeId<Renderer>; }
};

} // namespace part

#pragma once

#include <cstdint>

namespace part {

/// The steps into which a quad's full turn is divided.
inline constexpr uint32_t rotationSteps = 1024;

/// A visible particle, as its system hands it to the renderer.
struct alignas(64) ParticleQuad {
    /// The particle's place in view space.
    float x, y;
    /// From 0 at the near plane to 1 at the far one.
    float depth;
    /// Of the clip space's w.
    float inverseW;
    /// In view units, along the quad's own axes: its size, and its centre as seen from the particle.
    float width, height;
    float offsetX, offsetY;
    /// The size and the centre of its rectangle, in texture coordinates.
    float textureWidth, textureHeight;
    float textureU, textureV;
    /// Anticlockwise, and below `rotationSteps`.
    uint32_t rotation;
    /// Multiplied by its alpha, with red in the lowest byte. An alpha of 0 makes it add to what is behind.
    uint32_t colour;
};

/// Stands for a quad while the quads are sorted.
struct ParticleSortKey {
    uint32_t quadIndex;
    /// The bits of the view depth, which order like the float as long as that isn't negative.
    uint32_t depthBits;
};

} // namespace part

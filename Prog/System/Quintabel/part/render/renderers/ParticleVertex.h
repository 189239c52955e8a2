#pragma once

#include "math/Matrix.h"
#include "part/ParticleQuad.h"

#include <span>

namespace part::ios {

/// A corner of a quad, already projected. `x` and `y` span -16 to 16 in device coordinates, so that a quad
/// may reach well beyond the screen; the depth and the texture coordinates span 0 to 1.
struct ParticleVertex {
    static constexpr uint32_t perQuad = 4;

    bool operator==(ParticleVertex const&) const = default;

    uint16_t x, y, depth, spare;
    uint16_t u, v;
    /// Red in the lowest byte.
    uint32_t colour;
};

static_assert(sizeof(ParticleVertex) == 16);

/// Writes the corners of each quad, anticlockwise from the one that is at the bottom left before it is
/// turned. Whatever lies beyond the range of a field is clamped.
void expandQuads(std::span<ParticleQuad const> quads, math::Matrix44 const& projection,
                 ParticleVertex* vertices);

} // namespace part::ios

/*
 * Turns each particle quad into four packed vertices in 16-bit grid units. The quad's centre is
 * projected first, then its corner offsets are worked out together, one lane to a corner. Sines
 * and cosines come from a table that the first call builds.
 */
#include "part/render/renderers/ParticleVertex.h"

#include "part/Lanes.h"

#include <array>
#include <bit>

namespace part::ios {
namespace {

using lanes::Floats;
using lanes::Words;

constexpr float gridMax = UINT16_MAX;
// Device coordinate 0 lands here, and 1 lands about 2048 steps higher.
constexpr float gridCentre = gridMax / 2;
/// The steps in one unit of device coordinates.
constexpr float gridUnit = gridMax / 32;

struct Rotation {
    float sine, cosine;
};

std::array<Rotation, rotationSteps> makeRotations() {
    // 1024 of these steps make a full turn.
    constexpr float radiansPerStep = 0.0061359233f;
    std::array<Rotation, rotationSteps> table;
    for (uint32_t step = 0; step < rotationSteps; ++step) {
        float const angle = static_cast<float>(step) * radiansPerStep;
        table[step] = {std::sin(angle), std::cos(angle)};
    }
    return table;
}

/// Two 16-bit fields that follow each other in a vertex, for each of the four corners.
Words toGrid(Floats first, Floats second) {
    // The first field fills the low half of a word, which comes first in memory on a little-endian
    // machine.
    static_assert(std::endian::native == std::endian::little);
    return lanes::saturate(first, gridMax) | lanes::saturate(second, gridMax) << 16;
}

} // namespace

void expandQuads(std::span<ParticleQuad const> quads, math::Matrix44 const& projection,
                 ParticleVertex* vertices) {
    static std::array<Rotation, rotationSteps> const rotations = makeRotations();
    // The sides on which each corner lies, along the quad's own axes.
    constexpr Floats across{-1, 1, 1, -1};
    constexpr Floats upward{-1, -1, 1, 1};
    float const gridX = projection.rows[0].x * gridUnit;
    float const gridY = projection.rows[1].y * gridUnit;

    for (ParticleQuad const& quad : quads) {
        // The table is indexed directly, so `rotation` must stay below `rotationSteps`.
        auto const [sine, cosine] = rotations[quad.rotation];
        float const scaleX = gridX * quad.inverseW;
        float const scaleY = gridY * quad.inverseW;
        float const centreX = (quad.x + quad.offsetX * cosine - quad.offsetY * sine) * scaleX + gridCentre;
        float const centreY = (quad.y + quad.offsetX * sine + quad.offsetY * cosine) * scaleY + gridCentre;
        Floats const width = across * quad.width;
        Floats const height = upward * quad.height;

        // `across` and `upward` run from -1 to 1, a span of 2, so half the scale gives the full
        // size.
        Words const places = toGrid(centreX + (width * cosine - height * sine) * (scaleX / 2),
                                    centreY + (width * sine + height * cosine) * (scaleY / 2));
        // The texture place is a centre: a U of 0.5 with a width of 1 reaches from 0 to 65535.
        Words const texels = toGrid(quad.textureU * gridMax + across * (quad.textureWidth * gridCentre),
                                    quad.textureV * gridMax + upward * (quad.textureHeight * gridCentre));
        uint32_t const depth = lanes::saturate(lanes::all(quad.depth * gridMax), gridMax)[0];
        uint32_t const colour = quad.colour;
#pragma GCC unroll 4
        // The words must keep the field order of `ParticleVertex`; the clamped depth leaves
        // `spare` at zero.
        for (uint32_t corner = 0; corner < ParticleVertex::perQuad; ++corner) {
            *vertices++ = std::bit_cast<ParticleVertex>(Words{places[corner], depth, texels[corner], colour});
        }
    }
}

} // namespace part::ios

#pragma once

#include <cstdint>

namespace part {

/// One living particle, a cache line long. The angle follows the position and the twist follows the velocity,
/// so that one vector operation moves and turns it.
struct alignas(64) ParticleState {
    float position[3];
    /// Degrees, and degrees a second.
    float angle;
    float velocity[3];
    float twist;
    /// Seconds.
    float lifetime;
    float remaining;
    /// The size curve's value at its age.
    float curveScale;
    /// Multiplied by its alpha, with red in the lowest byte.
    uint32_t colour;
    /// Drawn at its birth.
    float sizeFactor;
};

} // namespace part

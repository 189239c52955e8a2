#pragma once

#include "anim/Quaternion.h"
#include "math/Vector.h"

#include <array>

/// How uniform clips store their keys; docs/formats.md has the layouts.
namespace anim::keys {

struct PlainVector {
    math::Vector3 decode() const { return {x, y, z}; }

    float x, y, z;
};

/// Leads the keys of a quantised vector channel, each of which holds three 10-bit fractions of the extent.
struct VectorRange {
    static constexpr uint32_t bitsPerLane = 10;
    static constexpr uint32_t steps = 1u << bitsPerLane;

    math::Vector3 decode(uint32_t key) const {
        auto const fraction = [key](uint32_t lane) {
            return static_cast<float>((key >> (lane * bitsPerLane)) % steps) * (1.0f / steps);
        };
        return {base.x + fraction(2) * extent.x, base.y + fraction(1) * extent.y,
                base.z + fraction(0) * extent.z};
    }

    PlainVector base;
    PlainVector extent;
};

/// Leads the keys of a quantised uniform scale, each of which is an 8-bit fraction of the extent.
struct ScalarRange {
    static constexpr uint32_t steps = 256;

    float decode(uint8_t key) const { return base + static_cast<float>(key) * (1.0f / steps) * extent; }

    float base;
    float extent;
};

/// Each byte is a sign and a square root, which spends the precision on small components.
struct PackedRotation {
    static constexpr uint8_t signBit = 0x80;
    static constexpr uint32_t steps = 128;

    static float decodeComponent(uint8_t byte) {
        float const root = static_cast<float>(byte % steps) * (1.0f / steps);
        float const magnitude = root * root * 2;
        return (byte & signBit) != 0 ? -magnitude : magnitude;
    }

    Quaternion decode() const {
        return normalized({decodeComponent(bytes[0]), decodeComponent(bytes[1]), decodeComponent(bytes[2]),
                           decodeComponent(bytes[3])});
    }

    std::array<uint8_t, 4> bytes;
};

} // namespace anim::keys

#pragma once

#include "anim/Quaternion.h"
#include "math/Matrix.h"

#include <cstddef>
#include <span>

namespace anim {

/// What a channel holds when it carries no value.
inline constexpr uint32_t unsetBits = 0xFEFEFEFE;
inline constexpr float unset = std::bit_cast<float>(unsetBits);

constexpr bool isUnset(float value) {
    return std::bit_cast<uint32_t>(value) == unsetBits;
}

/// The place of one bone relative to its parent.
struct Bone {
    /// Only the first word tells; the rest of an unset bone means nothing.
    bool isUnset() const { return anim::isUnset(translation.x); }
    void setUnset() { translation.x = unset; }

    /// Scales, then turns, then moves.
    math::Matrix43 toMatrix() const;

    math::Vector3 translation;
    Quaternion rotation;
    math::Vector3 scale;
};

static_assert(sizeof(Bone) == 48);

/// The bones, root motion and extra channels of one moment: a view of memory that is the caller's.
struct Pose {
    static constexpr size_t alignment = alignof(Bone);
    static constexpr int32_t noRoot = -1;

    /// How much memory such a pose takes; a multiple of `alignment`.
    static size_t byteSize(uint32_t boneCount, uint32_t extraCount);

    /// What is left of `memory` from its first address that suits a pose.
    static std::span<std::byte> alignedPart(std::span<std::byte> memory);

    /// Lays a pose out in `byteSize` aligned bytes, and leaves them as they are.
    Pose(std::byte* memory, uint32_t boneCount, uint32_t extraCount);

    /// Makes every channel unset.
    void clear();

    std::span<Bone> bones;
    /// Only their translations are used: where the root is, and how far it moved in the latest step.
    Bone* rootPosition;
    Bone* rootDelta;
    std::span<float> extras;
    /// The bone whose motion those two carry.
    int32_t rootIndex = noRoot;
};

} // namespace anim

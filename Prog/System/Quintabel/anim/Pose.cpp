/*
 * Lays a pose out in one block of the caller's memory: the bones, then two more for the root's
 * position and delta, then the extras. byteSize and the constructor have to agree on these parts.
 * alignedPart finds where such a block can start.
 */
#include "anim/Pose.h"

#include "mem/Align.h"

#include <algorithm>

namespace anim {
namespace {

constexpr size_t rootBlockCount = 2;

} // namespace

math::Matrix43 Bone::toMatrix() const {
    auto const [w, x, y, z] = rotation;
    // Holds for a unit quaternion. A quarter turn about z has w = z = 0.7071, so at scale 1 the
    // first row is (0, 1, 0): x lands on y.
    float const x2 = x + x;
    float const y2 = y + y;
    float const z2 = z + z;
    return {{math::Vector3(1 - (y * y2 + z * z2), x * y2 + w * z2, x * z2 - w * y2) * scale.x,
             math::Vector3(x * y2 - w * z2, 1 - (x * x2 + z * z2), y * z2 + w * x2) * scale.y,
             math::Vector3(x * z2 + w * y2, y * z2 - w * x2, 1 - (x * x2 + y * y2)) * scale.z,
             math::Vector3(translation.x, translation.y, translation.z)}};
}

size_t Pose::byteSize(uint32_t boneCount, uint32_t extraCount) {
    // 10 bones and 3 extras take 480 + 12 bytes, and the root another 96: 588 before padding.
    size_t const channels = mem::addSizes(mem::multiplySizes(boneCount, sizeof(Bone)),
                                          mem::multiplySizes(extraCount, sizeof(float)));
    return mem::paddedSize(mem::addSizes(channels, rootBlockCount * sizeof(Bone)), alignment);
}

std::span<std::byte> Pose::alignedPart(std::span<std::byte> memory) {
    auto const address = reinterpret_cast<uintptr_t>(memory.data());
    // Clamped because subspan must not start past the end; memory too short to align gives an
    // empty span.
    return memory.subspan(std::min<size_t>(mem::alignUp(address, alignment) - address, memory.size()));
}

Pose::Pose(std::byte* memory, uint32_t boneCount, uint32_t extraCount)
    : bones(reinterpret_cast<Bone*>(memory), boneCount),
      rootPosition(bones.data() + boneCount),
      rootDelta(rootPosition + 1),
      extras(reinterpret_cast<float*>(rootPosition + rootBlockCount), extraCount) {}

void Pose::clear() {
    for (Bone& bone : bones) {
        bone.setUnset();
    }
    rootPosition->setUnset();
    rootDelta->setUnset();
    std::ranges::fill(extras, unset);
}

} // namespace anim

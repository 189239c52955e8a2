/*
 * Mixes two poses channel by channel, or masks channels out of one. blendPoses turns the mode into
 * a type whose goals say where weight 1 leads, and blend moves a's values towards them by the
 * weight. Unset channels are sorted out before the arithmetic, because a mix with the unset
 * pattern would give a number that no longer reads as unset.
 */
#include "anim/PoseBlending.h"

#include "cstl/BitSet.h"

#include <algorithm>

namespace anim {
namespace {

using math::Vector3;

// Each mode says where a blend leads at weight 1: for values that add up, for rotations, and for scales.

struct Replacing {
    static auto goal(auto const&, auto const& b) { return b; }
    static Quaternion rotationGoal(Quaternion const&, Quaternion const& b) { return b; }
    static Vector3 scaleGoal(Vector3 const&, Vector3 const& b) { return b; }
};

struct Adding {
    static auto goal(auto const& a, auto const& b) { return a + b; }
    static Quaternion rotationGoal(Quaternion const& a, Quaternion const& b) { return a * b; }
    static Vector3 scaleGoal(Vector3 const& a, Vector3 const& b) { return a * b; }
};

// Undoes Adding where b's rotation has unit length and its scales aren't 0: (a * b) * conjugate(b)
// is a, and a scale of 6 / 3 gives back 2.
struct Subtracting {
    static auto goal(auto const& a, auto const& b) { return a - b; }
    static Quaternion rotationGoal(Quaternion const& a, Quaternion const& b) { return a * conjugate(b); }
    static Vector3 scaleGoal(Vector3 const& a, Vector3 const& b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
};

/// For a stored mode that is none of the three.
struct Keeping {
    static auto goal(auto const& a, auto const&) { return a; }
    static Quaternion rotationGoal(Quaternion const& a, Quaternion const&) { return a; }
    static Vector3 scaleGoal(Vector3 const& a, Vector3 const&) { return a; }
};

template <class Mode>
void blendBone(float weight, Bone& target, Bone const& a, Bone const& b) {
    if (a.isUnset()) {
        target = b;
    } else if (b.isUnset()) {
        target = a;
    } else {
        // At weight 0.25, translations of 2 and 6 give 3 when replacing, 2 + 0.25 * 6 = 3.5 when
        // adding, and 0.5 when subtracting. Each field uses only the same field of a and b, so
        // target may be a.
        target.translation = math::lerp(a.translation, Mode::goal(a.translation, b.translation), weight);
        target.rotation = nlerp(a.rotation, Mode::rotationGoal(a.rotation, b.rotation), weight);
        target.scale = math::lerp(a.scale, Mode::scaleGoal(a.scale, b.scale), weight);
    }
}

template <class Mode>
float blendExtra(float weight, float a, float b) {
    if (isUnset(a) || isUnset(b)) {
        // With both unset this returns b, which is unset as well.
        return isUnset(a) ? b : a;
    }
    return math::lerp(a, Mode::goal(a, b), weight);
}

template <class Mode>
Vector3 blendRootPosition(float weight, Vector3 const& a, Vector3 const& b) {
    // The caller has already dealt with an unset x, so y and z are left to test. One missing part
    // discards the whole position.
    auto const isPartial = [](Vector3 const& position) { return isUnset(position.y) || isUnset(position.z); };
    if (isPartial(a)) {
        return isPartial(b) ? Vector3(unset, unset, unset) : b;
    }
    return isPartial(b) ? a : math::lerp(a, Mode::goal(a, b), weight);
}

void copyRoot(Pose& target, Pose const& source) {
    *target.rootPosition = *source.rootPosition;
    *target.rootDelta = *source.rootDelta;
}

template <class Mode>
void blend(float weight, Pose& target, Pose const& a, Pose const& b) {
    for (size_t i = 0; i < target.bones.size(); ++i) {
        blendBone<Mode>(weight, target.bones[i], a.bones[i], b.bones[i]);
    }
    for (size_t i = 0; i < target.extras.size(); ++i) {
        target.extras[i] = blendExtra<Mode>(weight, a.extras[i], b.extras[i]);
    }
    // A pose whose root position is unset loses its delta too: both then come from the other pose.
    if (a.rootPosition->isUnset()) {
        copyRoot(target, b);
    } else if (b.rootPosition->isUnset()) {
        copyRoot(target, a);
    } else {
        target.rootPosition->translation =
            blendRootPosition<Mode>(weight, a.rootPosition->translation, b.rootPosition->translation);
        target.rootDelta->translation = b.rootDelta->translation;
    }
}

} // namespace

void blendPoses(float weight, BlendMode mode, Pose& target, Pose const& a, Pose const& b) {
    switch (mode) {
    case BlendMode::BLEND:
        return blend<Replacing>(weight, target, a, b);
    case BlendMode::ADD:
        return blend<Adding>(weight, target, a, b);
    case BlendMode::SUBTRACT:
        return blend<Subtracting>(weight, target, a, b);
    }
    // A mode outside the three leads here. Where both poses have a value a's stays, and what only
    // b has is still taken.
    blend<Keeping>(weight, target, a, b);
}

void filterPose(cstl::BitSet const& mask, Pose& target, Pose const& source) {
    // Equal root pointers mean that both poses view the same memory, which leaves nothing to copy.
    if (target.rootPosition != source.rootPosition) {
        std::ranges::copy(source.bones, target.bones.begin());
        std::ranges::copy(source.extras, target.extras.begin());
        copyRoot(target, source);
        target.rootIndex = source.rootIndex;
    }
    // noRoot is ruled out first, as the cast would turn -1 into bit 0xFFFFFFFF.
    if (source.rootIndex != Pose::noRoot && !mask.test(static_cast<uint32_t>(source.rootIndex))) {
        target.rootPosition->setUnset();
        target.rootDelta->setUnset();
    }
    // One counter runs through both loops: with 20 bones, the first extra is bit 20.
    uint32_t channel = 0;
    for (Bone& bone : target.bones) {
        if (!mask.test(channel++)) {
            bone.setUnset();
        }
    }
    for (float& extra : target.extras) {
        if (!mask.test(channel++)) {
            extra = unset;
        }
    }
}

} // namespace anim

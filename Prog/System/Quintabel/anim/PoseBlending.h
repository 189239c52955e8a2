#pragma once

#include "anim/BlendMode.h"
#include "anim/Pose.h"

namespace cstl {
class BitSet;
}

namespace anim {

/// A channel that only one of `a` and `b` has is taken from that one. `weight` is not clamped, and the
/// root's delta is `b`'s alone. All three poses have the same counts, and `target` may be `a`.
void blendPoses(float weight, BlendMode mode, Pose& target, Pose const& a, Pose const& b);

/// `source` without the channels whose bit is clear: bones first, then extras. The root goes with its bone.
/// `target` may be `source`.
void filterPose(cstl::BitSet const& mask, Pose& target, Pose const& source);

} // namespace anim

/*
 * Supplies the building blocks of bone tracks: rotations from an axis and an angle, and a track
 * that blends between sorted keys.
 */
#include "tools/builder/anim/ClipDescription.h"

#include "tools/builder/Output.h"

#include <algorithm>

namespace builder {
namespace {

BoneMotion between(BoneMotion const& from, BoneMotion const& to, float share) {
    return {math::lerp(from.offset, to.offset, share), nlerp(from.rotation, to.rotation, share),
            math::lerp(from.scale, to.scale, share)};
}

} // namespace

// The quaternion holds half the angle: 90 degrees about z gives (0.707, 0, 0, 0.707).
anim::Quaternion turn(math::Vector3 const& axis, float degrees) {
    float const half = degrees * math::radiansPerDegree / 2;
    math::Vector3 const imaginary = math::normalized(axis) * std::sin(half);
    return {std::cos(half), imaginary.x, imaginary.y, imaginary.z};
}

Track<BoneMotion> keyframes(std::vector<Keyframe<BoneMotion>> keys) {
    if (keys.empty() || !std::ranges::is_sorted(keys, {}, &Keyframe<BoneMotion>::seconds)) {
        fail("keyframes are missing or out of order");
    }
    return [keys = std::move(keys)](float seconds) {
        // The first key later than `seconds`, so the gap to the key before it is never zero, even
        // with two keys at one time. Outside the keys the end values hold.
        auto const after = std::ranges::upper_bound(keys, seconds, {}, &Keyframe<BoneMotion>::seconds);
        if (after == keys.begin() || after == keys.end()) {
            return after == keys.begin() ? keys.front().value : keys.back().value;
        }
        auto const before = after - 1;
        float const t = (seconds - before->seconds) / (after->seconds - before->seconds);
        // Starts and stops gently: a quarter of the way gives 0.0625 * 2.5 = 0.156.
        return between(before->value, after->value, t * t * (3 - 2 * t));
    };
}

} // namespace builder

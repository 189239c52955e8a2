/*
 * Evaluates curves of vectors, rotations and numbers through one template. The extrapolation for
 * its side first brings a time onto the curve; then the two keys around it are found and blended,
 * rotations by `nlerp` and the rest by `lerp`.
 */
#include "anim/Curve.h"

#include <algorithm>

namespace anim {
namespace {

template <class T>
T interpolateKeys(float t, float t0, float t1, T const& from, T const& to, float epsilon) {
    // Keys at the same time would make the division below yield infinity or NaN.
    if (std::abs(t1 - t0) <= epsilon) {
        return from;
    }
    float const fraction = (t - t0) / (t1 - t0);
    if constexpr (std::is_same_v<T, Quaternion>) {
        return nlerp(from, to, fraction);
    } else {
        return math::lerp(from, to, fraction);
    }
}

/// Brings `t` between the end keys, unless the curve goes on straight on that side. NaN gives the start.
float timeOnCurve(float t, float first, float last, CurveExtrapolation pre, CurveExtrapolation post) {
    CurveExtrapolation const mode = t <= first ? pre : t >= last ? post : CurveExtrapolation::Clamp;
    if (mode == CurveExtrapolation::Linear && std::isfinite(t)) {
        return t;
    }
    if (mode == CurveExtrapolation::Loop && last > first) {
        // `fmod` keeps the sign of its first argument, hence the two bases. With keys from 2 to 6,
        // time 9 becomes 3 + 2 = 5, and time 1 becomes -1 + 6 = 5.
        t = std::fmod(t - first, last - first) + (t >= first ? first : last);
    }
    return t > first ? std::min(t, last) : first;
}

template <class T>
T evaluate(Curve<T> const& curve, float t, float epsilon) {
    auto const& keys = curve.keys;
    t = timeOnCurve(t, keys.front().time, keys.back().time, curve.pre, curve.post);
    // A single key must leave here, as the search below needs two.
    if (keys.size() == 1 || t == keys.front().time) {
        return keys.front().value;
    }
    if (t == keys.back().time) {
        return keys.back().value;
    }
    // Beyond an end, this finds the two keys of that end.
    auto const after =
        std::ranges::lower_bound(keys.begin() + 1, keys.end() - 1, t, {}, &Curve<T>::Key::time);
    // The search begins at the second key and yields the last at the latest, so both neighbours
    // exist.
    auto const before = after - 1;
    return interpolateKeys(t, before->time, after->time, before->value, after->value, epsilon);
}

} // namespace

math::Vector3 evaluateVec3Curve(Curve<math::Vector3> const& curve, float t, float epsilon) {
    return evaluate(curve, t, epsilon);
}

Quaternion evaluateQuatCurve(Curve<Quaternion> const& curve, float t, float epsilon) {
    return evaluate(curve, t, epsilon);
}

float evaluateFloatCurve(Curve<float> const& curve, float t, float epsilon) {
    return evaluate(curve, t, epsilon);
}

Quaternion nlerpKeys(float t, float t0, float t1, Quaternion const& q0, Quaternion const& q1, float epsilon) {
    return interpolateKeys(t, t0, t1, q0, q1, epsilon);
}

} // namespace anim

#pragma once

#include "anim/Quaternion.h"
#include "math/Vector.h"

#include <vector>

namespace anim {

/// What a curve does beyond one of its ends.
enum class CurveExtrapolation : int32_t {
    /// Keeps the value of the end key.
    Clamp,
    /// Goes on straight through the two end keys.
    Linear,
    /// Starts again from the other end.
    Loop
};

template <class T>
struct Curve {
    struct Key {
        float time;
        T value;
    };

    /// In the order of their times.
    std::vector<Key> keys;
    CurveExtrapolation pre = CurveExtrapolation::Clamp;
    CurveExtrapolation post = CurveExtrapolation::Clamp;
};

/// Between keys that are no further apart than this, the earlier one holds.
inline constexpr float keyTimeEpsilon = 1e-6f;

/// The curve must have a key. An extrapolation that its keys don't allow, or that is unknown, clamps.
math::Vector3 evaluateVec3Curve(Curve<math::Vector3> const& curve, float t, float epsilon = keyTimeEpsilon);
Quaternion evaluateQuatCurve(Curve<Quaternion> const& curve, float t, float epsilon = keyTimeEpsilon);
float evaluateFloatCurve(Curve<float> const& curve, float t, float epsilon = keyTimeEpsilon);

/// The rotation at `t` on the way from `q0` at `t0` to `q1` at `t1`.
Quaternion nlerpKeys(float t, float t0, float t1, Quaternion const& q0, Quaternion const& q1,
                     float epsilon = keyTimeEpsilon);

} // namespace anim

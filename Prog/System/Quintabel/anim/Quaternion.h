#pragma once

#include <cmath>

namespace anim {

/// A rotation, with the real part first. As with a float, `Quaternion q;` is not initialised.
struct Quaternion {
    constexpr bool operator==(Quaternion const&) const = default;

    float w, x, y, z;
};

inline constexpr Quaternion noRotation{1, 0, 0, 0};

/// The Hamilton product: turns by `q`, then by `p`.
constexpr Quaternion operator*(Quaternion const& p, Quaternion const& q) {
    return {p.w * q.w - p.x * q.x - p.y * q.y - p.z * q.z, p.w * q.x + p.x * q.w + p.y * q.z - p.z * q.y,
            p.w * q.y + p.y * q.w + p.z * q.x - p.x * q.z, p.w * q.z + p.z * q.w + p.x * q.y - p.y * q.x};
}

constexpr Quaternion conjugate(Quaternion const& q) {
    return {q.w, -q.x, -q.y, -q.z};
}

constexpr float dot(Quaternion const& a, Quaternion const& b) {
    return a.w * b.w + a.x * b.x + a.y * b.y + a.z * b.z;
}

inline Quaternion normalized(Quaternion const& q) {
    float const factor = 1 / std::sqrt(dot(q, q));
    return {q.w * factor, q.x * factor, q.y * factor, q.z * factor};
}

/// The normalised linear blend, the short way round. `weight` is not clamped.
inline Quaternion nlerp(Quaternion const& from, Quaternion const& to, float weight) {
    float const a = 1 - weight;
    float const b = dot(from, to) < 0 ? -weight : weight;
    return normalized(
        {a * from.w + b * to.w, a * from.x + b * to.x, a * from.y + b * to.y, a * from.z + b * to.z});
}

} // namespace anim

#pragma once

#include "math/Vector.h"

namespace math {

/// An affine transform: the images of the X, Y and Z axes, then the translation. The stored fourth column is
/// all 0; operations take it as (0, 0, 0, 1). Convert with `toMatrix44` before handing one to GL.
struct Matrix43 {
    constexpr Vector3& translation() { return rows[3]; }
    constexpr Vector3 const& translation() const { return rows[3]; }
    bool operator==(Matrix43 const&) const = default;

    Vector3 rows[4];
};

/// A full matrix, for projections.
struct Matrix44 {
    /// The sixteen elements, row by row.
    float const* data() const { return &rows[0].x; }
    bool operator==(Matrix44 const&) const = default;

    Vector4 rows[4];
};

inline constexpr Matrix43 mIdentity{{vUnitX, vUnitY, vUnitZ, vZero}};
inline constexpr Matrix43 mZero{{vZero, vZero, vZero, vZero}};
inline constexpr Matrix44 m44Identity{{v4UnitX, v4UnitY, v4UnitZ, v4UnitW}};

constexpr Vector3 transformDirection(Vector3 const& v, Matrix43 const& m) {
    return m.rows[0] * v.x + m.rows[1] * v.y + m.rows[2] * v.z;
}

constexpr Vector3 transformPoint(Vector3 const& p, Matrix43 const& m) {
    return transformDirection(p, m) + m.rows[3];
}

constexpr Vector4 operator*(Vector4 const& v, Matrix44 const& m) {
    return m.rows[0] * v.x + m.rows[1] * v.y + m.rows[2] * v.z + m.rows[3] * v.w;
}

constexpr Matrix43 translationMatrix(Vector3 const& offset) {
    return {{vUnitX, vUnitY, vUnitZ, offset}};
}

constexpr Matrix44 toMatrix44(Matrix43 const& m) {
    return {{withW(m.rows[0], 0), withW(m.rows[1], 0), withW(m.rows[2], 0), withW(m.rows[3], 1)}};
}

/// The transform that applies `a`, then `b`.
Matrix43 operator*(Matrix43 const& a, Matrix43 const& b);
Matrix44 operator*(Matrix44 const& a, Matrix44 const& b);
Matrix44 mulAffine(Matrix43 const& a, Matrix44 const& b);

Matrix44 transposed(Matrix44 const& m);

/// A singular matrix gives the identity.
Matrix43 inverse(Matrix43 const& m);
Matrix44 inverse(Matrix44 const& m);

inline void inverse44(Matrix44& out, Matrix44 const& m) {
    out = inverse(m);
}

/// The shortest rotation that turns the direction `from` onto `to`; see `r3dMRotationArc`.
Matrix43 rotationFromTo(Vector3 const& from, Vector3 const& to);

/// The right-handed view matrix of a camera that looks along its -Z axis. Axes that the arguments don't
/// determine come out as zero.
void lookAt(Matrix43& out, Vector3 const& eye, Vector3 const& target, Vector3 const& up);

/// A projection that maps the near plane to depth 0 and the far plane to depth 1. `fovY` is in radians.
void perspectiveFov(Matrix44& out, float fovY, float aspect, float zNear, float zFar);

} // namespace math

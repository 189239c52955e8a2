/*
 * Builds, combines and inverts transforms for row vectors, so a product applies its left operand
 * first and translation sits in the last row. Affine matrices are widened to 4x4 for inversion and
 * for products with projections, which fills in their implied fourth column.
 */
#include "math/Matrix.h"

#include "math/R3d.h"

namespace math {

Matrix43 operator*(Matrix43 const& a, Matrix43 const& b) {
    // The axes are directions, but the translation is a point and also picks up that of `b`: (1,
    // 0, 0) through a scale of 2 and an offset of (0, 5, 0) becomes (2, 5, 0).
    return {{transformDirection(a.rows[0], b), transformDirection(a.rows[1], b),
             transformDirection(a.rows[2], b), transformPoint(a.rows[3], b)}};
}

Matrix44 operator*(Matrix44 const& a, Matrix44 const& b) {
    return {{a.rows[0] * b, a.rows[1] * b, a.rows[2] * b, a.rows[3] * b}};
}

Matrix44 mulAffine(Matrix43 const& a, Matrix44 const& b) {
    return toMatrix44(a) * b;
}

Matrix44 transposed(Matrix44 const& m) {
    auto const& [a, b, c, d] = m.rows;
    return {{{a.x, b.x, c.x, d.x}, {a.y, b.y, c.y, d.y}, {a.z, b.z, c.z, d.z}, {a.w, b.w, c.w, d.w}}};
}

Matrix43 inverse(Matrix43 const& m) {
    Matrix44 const full = inverse(toMatrix44(m));
    // The inverse of an affine matrix has the fourth column (0, 0, 0, 1) again, so dropping it
    // loses nothing.
    return {{xyz(full.rows[0]), xyz(full.rows[1]), xyz(full.rows[2]), xyz(full.rows[3])}};
}

Matrix44 inverse(Matrix44 const& m) {
    // Laplace expansion by the 2x2 minors of the upper and of the lower two rows, written as vector products.
    auto const& [r0, r1, r2, r3] = m.rows;
    Vector3 const a = xyz(r0), b = xyz(r1), c = xyz(r2), d = xyz(r3);
    Vector3 const upperCross = cross(a, b);
    Vector3 const lowerCross = cross(c, d);
    Vector3 const upperMixed = a * r1.w - b * r0.w;
    Vector3 const lowerMixed = c * r3.w - d * r2.w;

    float const determinant = dot(upperCross, lowerMixed) + dot(lowerCross, upperMixed);
    // Only an exact zero counts as singular; a tiny determinant is still divided by.
    if (determinant == 0) {
        return m44Identity;
    }
    Matrix44 const columns{{
        withW(cross(b, lowerMixed) + lowerCross * r1.w, -dot(b, lowerCross)) / determinant,
        withW(cross(lowerMixed, a) - lowerCross * r0.w, dot(a, lowerCross)) / determinant,
        withW(cross(d, upperMixed) + upperCross * r3.w, -dot(d, upperCross)) / determinant,
        withW(cross(upperMixed, c) - upperCross * r2.w, dot(c, upperCross)) / determinant,
    }};
    // The vectors above are the inverse's columns but were stored as rows.
    return transposed(columns);
}

Matrix43 rotationFromTo(Vector3 const& from, Vector3 const& to) {
    r3dMATRIX m;
    r3dMRotationArc({from.x, from.y, from.z}, {to.x, to.y, to.z}, m);
    return {{{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, vZero}};
}

void lookAt(Matrix43& out, Vector3 const& eye, Vector3 const& target, Vector3 const& up) {
    // Points from the target back to the eye, because the camera looks along -Z.
    Vector3 const z = normalized(eye - target);
    Vector3 const x = normalized(cross(up, z));
    Vector3 const y = cross(z, x);
    // The axes go into the columns, which inverts the rotation, and the last row brings the eye to
    // the origin. With the eye at (0, 0, 5), the target at 0 and Y up, it is (0, 0, -5).
    out = {{{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}, {-dot(x, eye), -dot(y, eye), -dot(z, eye)}}};
}

void perspectiveFov(Matrix44& out, float fovY, float aspect, float zNear, float zFar) {
    float const scale = 1 / std::tan(fovY * 0.5f);
    out.rows[0] = {scale / aspect, 0, 0, 0};
    out.rows[1] = {0, scale, 0, 0};
    // The -1 makes w equal to -z. For planes at 1 and 11 both depth terms are -1.1: z = -1 gives
    // (1.1 - 1.1) / 1 = 0, and z = -11 gives (12.1 - 1.1) / 11 = 1.
    out.rows[2] = {0, 0, zFar / (zNear - zFar), -1};
    out.rows[3] = {0, 0, zNear * zFar / (zNear - zFar), 0};
}

} // namespace math

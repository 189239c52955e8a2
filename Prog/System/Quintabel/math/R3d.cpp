/*
 * Computes angles and rotation matrices over plain float arrays, borrowing the vector functions of
 * math:: for the geometry. An arc between two directions becomes an axis and a half angle, packed
 * as a quaternion that r3dMFromQuaternion spreads into the matrix. No state is kept between calls.
 */
#include "math/R3d.h"

#include "math/Vector.h"

#include <algorithm>

namespace {

/// Lengths below this give no usable direction.
constexpr float epsilon = 0.0001f;

math::Vector3 toVector3(r3dVECTOR const& v) {
    return {v[0], v[1], v[2]};
}

struct SineCosine {
    float sine, cosine;
};

SineCosine sineCosine(float degrees) {
    double const radians = degrees * math::radiansPerDegree;
    return {static_cast<float>(std::sin(radians)), static_cast<float>(std::cos(radians))};
}

} // namespace

void r2dMMultiply(r2dMATRIX const& a, r2dMATRIX const& b, r2dMATRIX& out) {
    for (int row = 0; row < 9; row += 3) {
        for (int column = 0; column < 3; ++column) {
            // Each cell is stored while later cells still read a and b, which is why neither of
            // them may be `out`.
            out[row + column] = a[row] * b[column] + a[row + 1] * b[3 + column] + a[row + 2] * b[6 + column];
        }
    }
}

void r2dMRotation(r2dMATRIX& out, float degrees) {
    auto const [sine, cosine] = sineCosine(degrees);
    out = {cosine, -sine, 0, sine, cosine, 0, 0, 0, 1};
}

void r3dMRotationX(r3dMATRIX& out, float degrees) {
    auto const [sine, cosine] = sineCosine(degrees);
    out = r3dMIdentity;
    out[5] = cosine;
    out[6] = sine;
    out[9] = -sine;
    out[10] = cosine;
}

float r3dVAngle(r3dVECTOR const& a, r3dVECTOR const& b) {
    float const lengths = length(toVector3(a)) * length(toVector3(b));
    float const cosine = lengths < epsilon ? 0 : dot(toVector3(a), toVector3(b)) / lengths;
    // Rounding can push the quotient just past 1, where acos would return NaN.
    return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * math::degreesPerRadian;
}

bool r3dMRotationArc(r3dVECTOR const& from, r3dVECTOR const& to, r3dMATRIX& out) {
    math::Vector3 const a = normalized(toVector3(from));
    math::Vector3 const b = normalized(toVector3(to));
    math::Vector3 const axis = cross(a, b);
    // For unit vectors this length is the sine of the angle, so a tiny one means parallel,
    // opposite or zero input, none of which yields an axis.
    if (length(axis) >= epsilon) {
        // A quaternion holds half the angle: X onto Y is a turn of 90, so z and w both become
        // 0.7071, the sine and cosine of 45.
        auto const [sine, cosine] = sineCosine(r3dVAngle(from, to) / 2);
        math::Vector3 const imaginary = normalized(axis) * sine;
        r3dMFromQuaternion({imaginary.x, imaginary.y, imaginary.z, cosine}, out);
        return true;
    }
    if (dot(a, b) < 0) {
        r3dMRotationX(out, 180);
        return false;
    }
    out = r3dMIdentity;
    return true;
}

void r3dMFromQuaternion(r3dQUATERNION const& q, r3dMATRIX& out) {
    auto const [x, y, z, w] = q;
    float const norm = x * x + y * y + z * z + w * w;
    if (norm < epsilon) {
        out = r3dMIdentity;
        return;
    }
    // Dividing by the squared length cancels the scale: (0, 0, 2, 2) has norm 8 and s = 0.25, so
    // the first row is 0, 1, 0, as for the unit quaternion.
    float const s = 2 / norm;
    // clang-format off
    out = {1 - s * (y * y + z * z), s * (x * y + w * z),     s * (x * z - w * y),     0,
           s * (x * y - w * z),     1 - s * (x * x + z * z), s * (y * z + w * x),     0,
           s * (x * z + w * y),     s * (y * z - w * x),     1 - s * (x * x + y * y), 0,
           0,                       0,                       0,                       1};
    // clang-format on
}

#pragma once

#include <array>

// The older, tightly packed math family that the 2D renderers use: plain float arrays, row vectors, row-major
// matrices and angles in degrees.

using r2dVECTOR = std::array<float, 2>;
using r2dMATRIX = std::array<float, 9>;
using r3dVECTOR = std::array<float, 3>;
using r3dMATRIX = std::array<float, 16>;
/// x, y, z, w.
using r3dQUATERNION = std::array<float, 4>;

struct r3dRECT {
    float x1, y1, x2, y2;
};

inline constexpr r2dVECTOR r2dVZero{0, 0};
inline constexpr r2dVECTOR r2dVUnitX{1, 0};
inline constexpr r2dVECTOR r2dVUnitY{0, 1};
inline constexpr r2dMATRIX r2dMIdentity{1, 0, 0, 0, 1, 0, 0, 0, 1};

inline constexpr r3dVECTOR r3dVZero{0, 0, 0};
inline constexpr r3dVECTOR r3dVUnitX{1, 0, 0};
inline constexpr r3dVECTOR r3dVUnitY{0, 1, 0};
inline constexpr r3dVECTOR r3dVUnitZ{0, 0, 1};
inline constexpr r3dVECTOR r3dVOneXYZ{1, 1, 1};
inline constexpr r3dMATRIX r3dMIdentity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

/// The outward normals of a box's faces, and the same facing inward.
inline constexpr r3dVECTOR r3dBBoxNorm[6] = {{0, 0, -1}, {1, 0, 0},  {0, 0, 1},
                                             {-1, 0, 0}, {0, -1, 0}, {0, 1, 0}};
inline constexpr r3dVECTOR r3dBBoxInvNorm[6] = {{0, 0, 1}, {-1, 0, 0}, {0, 0, -1},
                                                {1, 0, 0}, {0, 1, 0},  {0, -1, 0}};

/// out = a * b. `out` must be a third matrix.
void r2dMMultiply(r2dMATRIX const& a, r2dMATRIX const& b, r2dMATRIX& out);

/// Turns the X axis toward -Y: counter-clockwise on a screen whose Y points down.
void r2dMRotation(r2dMATRIX& out, float degrees);

void r3dMRotationX(r3dMATRIX& out, float degrees);

/// The angle between two vectors; 90 when either is next to nothing.
float r3dVAngle(r3dVECTOR const& a, r3dVECTOR const& b);

/// The shortest rotation that turns the direction `from` onto `to`. Opposite directions have no such
/// rotation: the result is then false, and `out` is a half turn about X.
bool r3dMRotationArc(r3dVECTOR const& from, r3dVECTOR const& to, r3dMATRIX& out);

/// `q` need not have unit length; one that is next to nothing gives the identity.
void r3dMFromQuaternion(r3dQUATERNION const& q, r3dMATRIX& out);

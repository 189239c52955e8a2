/*
 * Provides small float vectors of two, three and four lanes, and the free functions that work on
 * them. The arithmetic operators build a new value through the constructors, and the compound ones
 * assign that value back. The generic functions rest on the dot overloads: lengthSquared calls
 * dot, length takes its root, and distance and normalized call length. A change to a dot overload
 * therefore reaches all of these and reflect as well.
 */
#pragma once

#include "math/Scalar.h"

#include <cmath>
#include <concepts>

/// Geometry follows one convention throughout: row vectors and row-major storage, so that p' = p * M.
///
/// Every vector is four float lanes, which is also how data images store it; operations ignore the spare
/// lanes and leave 0 in them. As with a float, `Vector3 v;` is not initialised (image objects rely on that)
/// and `Vector3 v{}` is zero. Multiplying two vectors works lane by lane.
namespace math {

// The alignment also pads the size to 16 bytes, so an array of these has the same stride as one of
// Vector4.
struct alignas(16) Vector2 {
    Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y), spare{} {}

    constexpr Vector2 operator+(Vector2 const& other) const { return {x + other.x, y + other.y}; }
    constexpr Vector2 operator-(Vector2 const& other) const { return {x - other.x, y - other.y}; }
    constexpr Vector2 operator*(Vector2 const& other) const { return {x * other.x, y * other.y}; }
    constexpr Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    // Assigning a whole new value also clears the spare lanes, whatever the left side held there.
    constexpr Vector2& operator+=(Vector2 const& other) { return *this = *this + other; }
    constexpr Vector2& operator-=(Vector2 const& other) { return *this = *this - other; }
    constexpr Vector2& operator*=(float factor) { return *this = *this * factor; }
    // Compares exactly, without a tolerance, and skips the spare lanes, which may hold leftovers
    // in a value that was loaded rather than computed.
    constexpr bool operator==(Vector2 const& other) const { return x == other.x && y == other.y; }

    float x, y;
    float spare[2];
};

constexpr float dot(Vector2 const& a, Vector2 const& b) {
    return a.x * b.x + a.y * b.y;
}

struct alignas(16) Vector3 {
    Vector3() = default;
    constexpr Vector3(float x, float y, float z) : x(x), y(y), z(z), spare{} {}

    constexpr Vector3 operator+(Vector3 const& other) const {
        return {x + other.x, y + other.y, z + other.z};
    }
    constexpr Vector3 operator-(Vector3 const& other) const {
        return {x - other.x, y - other.y, z - other.z};
    }
    constexpr Vector3 operator*(Vector3 const& other) const {
        return {x * other.x, y * other.y, z * other.z};
    }
    constexpr Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 const& other) { return *this = *this + other; }
    constexpr Vector3& operator-=(Vector3 const& other) { return *this = *this - other; }
    constexpr Vector3& operator*=(float factor) { return *this = *this * factor; }
    constexpr bool operator==(Vector3 const& other) const {
        return x == other.x && y == other.y && z == other.z;
    }

    float x, y, z;
    // Fills the fourth lane; dot and the comparison never read it.
    float spare;
};

constexpr float dot(Vector3 const& a, Vector3 const& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// Here w is a full lane: it takes part in the comparison, in dot and so in length and normalized.
// That suits quaternions, but a point with w = 1 should go through xyz before it is measured.
struct alignas(16) Vector4 {
    Vector4() = default;
    constexpr Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

    constexpr Vector4 operator+(Vector4 const& other) const {
        return {x + other.x, y + other.y, z + other.z, w + other.w};
    }
    constexpr Vector4 operator-(Vector4 const& other) const {
        return {x - other.x, y - other.y, z - other.z, w - other.w};
    }
    constexpr Vector4 operator*(Vector4 const& other) const {
        return {x * other.x, y * other.y, z * other.z, w * other.w};
    }
    constexpr Vector4 operator*(float factor) const {
        return {x * factor, y * factor, z * factor, w * factor};
    }
    constexpr Vector4 operator/(float divisor) const {
        return {x / divisor, y / divisor, z / divisor, w / divisor};
    }
    constexpr Vector4 operator-() const { return {-x, -y, -z, -w}; }
    constexpr Vector4& operator+=(Vector4 const& other) { return *this = *this + other; }
    constexpr Vector4& operator-=(Vector4 const& other) { return *this = *this - other; }
    constexpr Vector4& operator*=(float factor) { return *this = *this * factor; }
    constexpr bool operator==(Vector4 const& other) const {
        return x == other.x && y == other.y && z == other.z && w == other.w;
    }

    float x, y, z, w;
};

constexpr float dot(Vector4 const& a, Vector4 const& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// Restricts the templates below to exactly these three types, so that the free operator* does not
// compete for unrelated operands.
template <class T>
concept Vector = std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4>;

template <Vector V>
constexpr V operator*(float factor, V const& v) {
    return v * factor;
}

// Cheaper than length when comparing against a squared limit, and usable in constant expressions.
// Lanes beyond about 1.8e19 overflow the square to infinity.
template <Vector V>
constexpr float lengthSquared(V const& v) {
    return dot(v, v);
}

template <Vector V>
float length(V const& v) {
    return std::sqrt(lengthSquared(v));
}

template <Vector V>
float distance(V const& a, V const& b) {
    return length(a - b);
}

/// `v` at unit length; a vector of length 0 comes back as it is.
template <Vector V>
V normalized(V const& v) {
    float const size = length(v);
    // Only an exact 0 is caught, to avoid dividing by it; callers that need a dependable direction
    // must test for tiny lengths themselves. For (3, 0, 4) the size is 5 and the result (0.6, 0,
    // 0.8).
    return size != 0 ? v * (1 / size) : v;
}

/// `v` mirrored at the surface with the given unit normal.
template <Vector V>
constexpr V reflect(V const& v, V const& normal) {
    // Removing the part along the normal twice flips it: (1, -1, 0) at the normal (0, 1, 0) has
    // dot -1 and becomes (1, 1, 0). The normal's sign does not matter, but its length does.
    return v - normal * (2 * dot(v, normal));
}

// X cross Y gives Z, and swapping the arguments negates the result. Its length is the product of
// both lengths and the sine of the angle between them, so parallel vectors give zero.
constexpr Vector3 cross(Vector3 const& a, Vector3 const& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Works lane by lane, so the result may equal neither argument: (1, 5, 0) and (2, 3, 0) give (1,
// 3, 0). A failed comparison picks b, which is also what happens when either lane is NaN.
constexpr Vector3 minLanes(Vector3 const& a, Vector3 const& b) {
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}

constexpr Vector3 maxLanes(Vector3 const& a, Vector3 const& b) {
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}

constexpr Vector3 xyz(Vector4 const& v) {
    return {v.x, v.y, v.z};
}

// With p' = p * M, a w of 1 lets the matrix's last row, the translation, take effect, and a w of 0
// leaves it out, as directions need.
constexpr Vector4 withW(Vector3 const& v, float w) {
    return {v.x, v.y, v.z, w};
}

inline constexpr Vector2 v2Zero{0, 0};
inline constexpr Vector2 v2UnitX{1, 0};
inline constexpr Vector2 v2UnitY{0, 1};

inline constexpr Vector3 vZero{0, 0, 0};
inline constexpr Vector3 vUnitX{1, 0, 0};
inline constexpr Vector3 vUnitY{0, 1, 0};
inline constexpr Vector3 vUnitZ{0, 0, 1};

inline constexpr Vector4 v4Zero{0, 0, 0, 0};
inline constexpr Vector4 v4UnitX{1, 0, 0, 0};
inline constexpr Vector4 v4UnitY{0, 1, 0, 0};
inline constexpr Vector4 v4UnitZ{0, 0, 1, 0};
inline constexpr Vector4 v4UnitW{0, 0, 0, 1};

/// The quaternion of no rotation, with the real part in the first lane.
inline constexpr Vector4 qIdentity{1, 0, 0, 0};

} // namespace math

/*
 * Small bases from which a primitive picks its parameters, each holding one or two protected
 * values for the primitive's `draw` to read. The setters end in `detail::store`, directly or by
 * way of another setter. It writes under the draw lock and gives back the whole primitive, so that
 * calls to different mixins chain. A primitive inherits publicly from each mixin it needs, with
 * itself as `T`.
 */
#pragma once

#include "gfx/Color.h"
#include "gmd/DrawLock.h"
#include "math/Matrix.h"

// The parameters that primitives share. Each setter stores its value unchecked, and returns the primitive `T`
// for the next call.
//
// UCS are unit screen coordinates: from (0, 0) at the top left corner of the viewport to (1, 1).
namespace gmd {

namespace detail {

// `T` must derive from `Mixin`, or the cast doesn't compile. `Value` is deduced from both
// arguments, so a caller must pass exactly the parameter's type. The lock keeps the drawing thread
// from reading a half-written vector or matrix.
template <class T, class Mixin, class Value>
T* store(Mixin* mixin, Value& parameter, Value const& value) {
    DrawLock const lock;
    parameter = value;
    return static_cast<T*>(mixin);
}

/// Truncates each channel. One outside 0 to 1 spills into its neighbours.
gfx::Argb packColor(float alpha, float red, float green, float blue);

} // namespace detail

template <class T>
class PrimitiveColorMixin {
public:
    T* color(gfx::Argb color) { return detail::store<T>(this, _color, color); }
    T* color4f(float alpha, float red, float green, float blue) {
        return color(detail::packColor(alpha, red, green, blue));
    }
    T* color3f(float red, float green, float blue) { return color4f(1, red, green, blue); }

protected:
    gfx::Argb _color = gfx::opaqueWhite;
};

template <class T>
class PrimitiveZBufferMixin {
public:
    /// The line renderer's depth flag: when it is set, the scene doesn't hide the shape.
    T* onTop(bool isOnTop) { return detail::store<T>(this, _isOnTop, isOnTop); }

protected:
    bool _isOnTop = false;
};

// What the size measures is up to the primitive: `Circle` takes it as a radius, `Mark` as the
// scale of its font.
template <class T>
class PrimitiveSizeMixin {
public:
    T* size(float size) { return detail::store<T>(this, _size, size); }

protected:
    float _size = 1;
};

template <class T>
class PrimitiveHeightMixin {
public:
    T* height(float height) { return detail::store<T>(this, _height, height); }

protected:
    float _height = 1;
};

template <class T>
class PrimitiveSolidMixin {
public:
    T* solid(bool isSolid) { return detail::store<T>(this, _isSolid, isSolid); }

protected:
    bool _isSolid = false;
};

// A primitive can't use this together with `PrimitivePoint3dMixin`, since `pos` would be
// ambiguous. The same goes for the two mixins with two points.
template <class T>
class PrimitivePointUcsMixin {
public:
    T* pos(math::Vector2 const& point) { return detail::store<T>(this, _point, point); }
    T* pos(float x, float y) { return pos({x, y}); }

protected:
    math::Vector2 _point = math::v2Zero;
};

template <class T>
class Primitive2PointsUcsMixin {
public:
    T* from(math::Vector2 const& point) { return detail::store<T>(this, _from, point); }
    T* from(float x, float y) { return from({x, y}); }
    T* to(math::Vector2 const& point) { return detail::store<T>(this, _to, point); }
    T* to(float x, float y) { return to({x, y}); }
    T* rect(float x1, float y1, float x2, float y2) { return from(x1, y1)->to(x2, y2); }

protected:
    math::Vector2 _from = math::v2Zero;
    // At first the two points span the whole viewport.
    math::Vector2 _to{1, 1};
};

template <class T>
class PrimitivePoint3dMixin {
public:
    T* pos(math::Vector3 const& point) { return detail::store<T>(this, _point, point); }
    T* pos(float x, float y, float z) { return pos({x, y, z}); }

protected:
    math::Vector3 _point = math::vZero;
};

template <class T>
class Primitive2Points3dMixin {
public:
    T* from(math::Vector3 const& point) { return detail::store<T>(this, _from, point); }
    T* from(float x, float y, float z) { return from({x, y, z}); }
    T* to(math::Vector3 const& point) { return detail::store<T>(this, _to, point); }
    T* to(float x, float y, float z) { return to({x, y, z}); }

protected:
    // From (1, 0, 0) to (3, 4, 6) the centre is (2, 2, 3) and the half extents are (1, 2, 3).
    math::Vector3 centre() const { return (_from + _to) * 0.5f; }
    // Negative on an axis where `_to` lies below `_from`, since the points aren't sorted.
    math::Vector3 halfExtents() const { return (_to - _from) * 0.5f; }

    math::Vector3 _from = math::vZero;
    math::Vector3 _to{1, 1, 1};
};

template <class T>
class PrimitiveTransform3dMixin {
public:
    T* transform(math::Matrix43 const& transform) { return detail::store<T>(this, _transform, transform); }

protected:
    math::Matrix43 _transform = math::mIdentity;
};

template <class T>
class PrimitivePointSizeUcsMixin : public PrimitivePointUcsMixin<T>, public PrimitiveSizeMixin<T> {};

template <class T>
class PrimitivePointSize3dMixin : public PrimitivePoint3dMixin<T>, public PrimitiveSizeMixin<T> {};

} // namespace gmd

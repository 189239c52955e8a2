#pragma once

#include "lua/bind/Parameter.h"
#include "math/Vector.h"

#include <optional>

namespace lua::bind {

/// A parameter that takes a copy of a `math.Vector2`, `Vector3` or `Vector4`, which scripts use for one
/// another.
struct AnyVector {
    /// Refuses the call for anything else, and for nil unless `mayBeNil`.
    static std::optional<math::Vector3> read(Arguments& arguments, int position, bool mayBeNil);

    static AnyVector readFrom(Arguments& arguments, int position) {
        return {read(arguments, position, false).value_or(math::vZero)};
    }

    math::Vector2 xy() const { return {xyz.x, xyz.y}; }

    math::Vector3 xyz;
};

/// The same, but nil is taken too, as the zero vector.
struct AnyVectorOrNil : AnyVector {
    static AnyVectorOrNil readFrom(Arguments& arguments, int position) {
        std::optional<math::Vector3> const vector = read(arguments, position, true);
        return {{vector.value_or(math::vZero)}, !vector};
    }

    bool isNil;
};

} // namespace lua::bind

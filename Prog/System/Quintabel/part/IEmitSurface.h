#pragma once

#include "cstl/TypeId.h"
#include "math/Matrix.h"

namespace part {

class IAnimSurface;

/// The places at which a system's particles are born, instead of its node's origin. Surfaces are made in
/// code; whoever gives one to a system keeps it alive for as long as that lives.
class IEmitSurface {
public:
    virtual ~IEmitSurface() = default;

    /// The axes and the position, relative to the system's node, that three random numbers from 0 to 1 pick.
    virtual void getEmitMatrix(float u, float v, float w, math::Matrix43& out) const = 0;

    /// Null for a surface that doesn't move.
    virtual IAnimSurface* asAnimSurface() { return nullptr; }
    virtual IAnimSurface const* asAnimSurface() const { return nullptr; }

    virtual rtti::TypeId typeId() const { return rtti::typeId<IEmitSurface>; }
};

} // namespace part

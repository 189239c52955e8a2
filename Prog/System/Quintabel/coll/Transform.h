#pragma once

#include "math/Matrix.h"

namespace coll {

/// A rigid placement. The translation row of `rotation` is not used.
struct Transform {
    math::Vector3 directionToWorld(math::Vector3 const& local) const {
        return transformDirection(local, rotation);
    }
    math::Vector3 pointToWorld(math::Vector3 const& local) const {
        return directionToWorld(local) + translation;
    }

    math::Vector3 pointToLocal(math::Vector3 const& world) const {
        math::Vector3 const offset = world - translation;
        return {dot(offset, rotation.rows[0]), dot(offset, rotation.rows[1]), dot(offset, rotation.rows[2])};
    }

    /// This placement inside `parent`.
    Transform within(Transform const& parent) const {
        return {rotation * parent.rotation, parent.pointToWorld(translation)};
    }

    math::Matrix43 rotation = math::mIdentity;
    math::Vector3 translation = math::vZero;
};

} // namespace coll

#pragma once

#include "game/ap/ActionPoint.h"
#include "game/ap/drawing/SubMovies.h"
#include "gfx/Color.h"

namespace gfx {
class SceneNode;
}

// How the manager turns component codes into components. Each factory logs a code that it doesn't build, and
// gives null for it.
namespace ap {

struct PhysicParam;

/// What new physics can start from. Each kind takes what it needs.
struct PhysicsOrigin {
    /// False, with an error logged, when that kind needs a source or a node and there is none.
    bool suffices(ComponentCode code) const;

    /// The point whose position and finger it carries on from.
    ActionPoint const* source = nullptr;
    gfx::SceneNode const* node = nullptr;
    /// Relative to the node. Without one it is in UCS, but in pixels for `PP_DUMMY`.
    math::Vector3 position = math::vZero;
    /// Of a shot.
    math::Vector2 direction = math::v2Zero;
};

/// Thrown stars, gathering and flights in depth are made only by scripts.
ComponentPtr<IPhysics> createPhysics(ComponentCode code, PhysicsOrigin const& origin,
                                     PhysicParam const& params);

/// `PTT_DUMMY` goes on following the finger that `source` has caught, if there is a source.
ComponentPtr<ITouch> createTouch(ComponentCode code, ITouch const* source, PhysicParam const& params,
                                 char const* eventName);

ComponentPtr<IGenerator> createGenerator(ComponentCode code, PhysicParam const& params);
ComponentPtr<hit::IHit> createHit(ComponentCode code, PhysicParam const& params);

/// Only the two movie drawings.
ComponentPtr<IDrawing> createDrawing(ComponentCode code, char const* movie, PhysicParam const& params,
                                     drawing::SubMovies const& subMovies);

/// Not the depth trail.
ComponentPtr<trail::ITrail> createTrail(ComponentCode code, char const* texture, gfx::Color const& color,
                                        float widthScale);

void logUnexpectedCode(ComponentCode code, int level);

} // namespace ap

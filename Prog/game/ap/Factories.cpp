/*
 * Turns component codes and the script's parameters into components. Each factory is a switch over
 * the codes of one kind; what it doesn't build falls to the default, which logs the code and gives
 * an empty pointer. Physics needs more than a code, so it also takes an origin, whose `suffices`
 * is checked before anything is dereferenced. The helpers at the top read the place and the finger
 * from that origin, some in UCS and some in pixels, and each physics class is given the unit
 * chosen in its case.
 */
#include "game/ap/Factories.h"

#include "game/ap/LogChannel.h"
#include "game/ap/PhysicParam.h"
#include "game/ap/drawing/ScaleFlashDrawing.h"
#include "game/ap/generator/InstantGenerator.h"
#include "game/ap/generator/WaitGenerator.h"
#include "game/ap/hit/ShootHit.h"
#include "game/ap/physics/ActionPointPhysicsDummy.h"
#include "game/ap/physics/FollowPhysics.h"
#include "game/ap/physics/LoosePhysics.h"
#include "game/ap/physics/RadialPhysics.h"
#include "game/ap/physics/ShootPhysics.h"
#include "game/ap/physics/ShurikenAttackPhysics.h"
#include "game/ap/physics/SlightlyMoving.h"
#include "game/ap/physics/TrailPhysics.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/ap/touch/CuttingTouch.h"
#include "game/ap/touch/SphereTouch.h"
#include "game/ap/trail/DynamicRectTrail.h"
#include "ovs/Log.h"

namespace ap {
namespace {

// The same for every trail built here, whereas width, texture and colour come from the caller.
constexpr float trailLifeTime = 0.5f;

// A `nullptr_t` converts to an empty `ComponentPtr` of whatever type, so all the factories can
// return this directly.
std::nullptr_t unexpected(ComponentCode code) {
    logUnexpectedCode(code, ovs::MSG_REPORT);
    return nullptr;
}

math::Vector2 fingerUcs(ActionPoint const& point) {
    return point.getTouch() ? point.getTouch()->getCurTouch() : math::v2Zero;
}

math::Vector2 fingerStepUcs(ActionPoint const& point) {
    return point.getTouch() ? point.getTouch()->getStep() : math::v2Zero;
}

// Ignores the node and drops z: without a source the position is taken as UCS.
math::Vector2 restingPlaceUcs(PhysicsOrigin const& origin) {
    return origin.source ? origin.source->getPos() : math::Vector2(origin.position.x, origin.position.y);
}

// In pixels. The source point wins over the node, and the node over a bare UCS position, so a
// trail can start from any origin.
math::Vector2 trailStart(PhysicsOrigin const& origin) {
    if (origin.source) {
        return origin.source->getScreenPos();
    }
    return origin.node ? getPosFromNode(*origin.node, origin.position) : UCSToScreen(restingPlaceUcs(origin));
}

} // namespace

bool PhysicsOrigin::suffices(ComponentCode code) const {
    // These four read the source point in `createPhysics` without a further test. A new kind that
    // does so must be added here.
    bool const needsSource =
        code == PP_FOLLOW || code == PP_SHOOT || code == PP_LOOSE || code == PP_SHURIKEN_ATTACK;
    bool const lacksSource = needsSource && !source;
    // No code needs both a source and a node, so the message below can name the one that is
    // lacking. A code that isn't known passes here and is reported by the switch in
    // `createPhysics`.
    bool const lacksNode = code == PP_RADIAL && !node;
    if (lacksSource || lacksNode) {
        OVS_LOG_ERROR(logChannel) << "Physics " << uint32_t{code} << " needs a "
                                  << (lacksNode ? "node" : "source point");
        return false;
    }
    return true;
}

ComponentPtr<IPhysics> createPhysics(ComponentCode code, PhysicsOrigin const& origin,
                                     PhysicParam const& params) {
    // Guards each `*source` and `*origin.node` below.
    if (!origin.suffices(code)) {
        return nullptr;
    }
    ActionPoint const* const source = origin.source;
    switch (code) {
    case PP_DUMMY:
        return makeComponent<ActionPointPhysicsDummy>(origin.node, origin.position, false);
    case PP_RADIAL:
        // The centre is given in UCS and converted, while the start stays relative to the node.
        return makeComponent<RadialPhysics>(UCSToScreen(params.centerPos), params.startSpeed,
                                            params.acceleration, *origin.node, origin.position);
    case PP_TRAIL:
        return makeComponent<TrailPhysics>(trailStart(origin), params.startSpeed, params.acceleration,
                                           params.waitTime, params.centerDelta);
    case PP_FOLLOW:
        // All three values are in UCS.
        return makeComponent<FollowPhysics>(fingerUcs(*source), source->getPos(), fingerStepUcs(*source));
    case PP_SHOOT:
        return makeComponent<ShootPhysics>(origin.direction, source->getScreenPos(), params.shootSpeed);
    case PP_LOOSE:
        return makeComponent<LoosePhysics>(source->getScreenPos(), params.looseDistance, params.looseSpeed);
    case PP_SHURIKEN_ATTACK:
        // Unlike for `PP_FOLLOW`, the source's place is passed in pixels.
        return makeComponent<ShurikenAttackPhysics>(fingerUcs(*source), source->getScreenPos(),
                                                    fingerStepUcs(*source));
    case PP_FIXED:
        return makeComponent<FixedPos>(restingPlaceUcs(origin), params.fixedLifeTime);
    case PP_SLIGHTLY_MOVING:
        return makeComponent<SlightlyMoving>(restingPlaceUcs(origin), params.fixedLifeTime,
                                             params.slightlyMovingRadius);
    // Valid codes such as `PP_GATHER` and `PP_SHOOT_Z` end here too.
    default:
        return unexpected(code);
    }
}

ComponentPtr<ITouch> createTouch(ComponentCode code, ITouch const* source, PhysicParam const& params,
                                 char const* eventName) {
    switch (code) {
    case PTT_DUMMY:
        // Only this case looks at `source`; the other touches start without the finger that the
        // old one had caught.
        return source ? makeComponent<touch::TouchBase>(*source) : makeComponent<touch::TouchBase>();
    case PTT_SPHERE:
        return makeComponent<touch::SphereTouch>(code, params.fingerRadiusAttack, eventName);
    case PTT_SPHERE_ERROR:
        // The error variants differ from the plain ones in their code and in this radius.
        return makeComponent<touch::SphereTouch>(code, params.fingerRadiusError, eventName);
    case PTT_CUTTING:
        return makeComponent<touch::CuttingTouch>(code, params.fingerRadiusAttack, eventName);
    case PTT_CUTTING_ERROR:
        return makeComponent<touch::CuttingTouch>(code, params.fingerRadiusError, eventName);
    default:
        return unexpected(code);
    }
}

ComponentPtr<IGenerator> createGenerator(ComponentCode code, PhysicParam const& params) {
    switch (code) {
    case PG_WAIT:
        return makeComponent<generator::WaitGenerator>(params.drawTime);
    case PG_INSTANT:
        return makeComponent<generator::InstantGenerator>();
    default:
        return unexpected(code);
    }
}

ComponentPtr<hit::IHit> createHit(ComponentCode code, PhysicParam const& params) {
    switch (code) {
    case PH_DUMMY:
        return makeComponent<hit::HitDummy>();
    case PH_SHOOT_HIT:
        return makeComponent<hit::ShootHit>(params.pointHitAreaScale);
    default:
        return unexpected(code);
    }
}

ComponentPtr<IDrawing> createDrawing(ComponentCode code, char const* movie, PhysicParam const& params,
                                     drawing::SubMovies const& subMovies) {
    switch (code) {
    case PD_FLASH:
        return makeComponent<drawing::FlashDrawing>(movie, params.pointScale, subMovies);
    case PD_SCALE_FLASH:
        return drawing::ScaleFlashDrawing::create(movie, subMovies, params);
    // `PD_IN_SCENE` and `PD_COMPLEX` are real codes, but can't be made from a movie name, so they
    // are reported like unknown ones.
    default:
        return unexpected(code);
    }
}

ComponentPtr<trail::ITrail> createTrail(ComponentCode code, char const* texture, gfx::Color const& color,
                                        float widthScale) {
    // Needs no `PhysicParam`, so a trail can be set before the parameters are.
    switch (code) {
    case APT_DUMMY:
        return makeComponent<trail::TrailDummy>();
    case APT_RECT:
        return makeComponent<trail::DynamicRectTrail>(widthScale, texture, color, trailLifeTime);
    default:
        return unexpected(code);
    }
}

void logUnexpectedCode(ComponentCode code, int level) {
    // The number combines kind and subtype: 327683 is 0x50003, so kind 5 and subtype 3.
    OVS_LOG(level, logChannel) << "unexpected point component type = " << uint32_t{code};
}

} // namespace ap

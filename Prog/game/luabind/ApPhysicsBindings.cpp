/*
 * Gives scripts the physics classes that move action points, and the functions that make them. The
 * create functions take vectors of any of the three kinds, reduce them to the components that the
 * physics needs, and pass the result to lendNew or lendResultOf. The manager then keeps the new
 * component, while the script gets a pointer, or null without a manager. The methods for reading
 * and updating are registered once, on IPhysics, and the concrete classes add only their create
 * functions.
 */
#include "game/ap/LogChannel.h"
#include "game/ap/PhysicParam.h"
#include "game/ap/physics/ActionPointPhysicsDummy.h"
#include "game/ap/physics/GatherPhysic.h"
#include "game/ap/physics/LoosePhysics.h"
#include "game/ap/physics/ShootPhysicZ.h"
#include "game/ap/physics/ShurikenAttackPhysics.h"
#include "game/ap/physics/ShurikenShootPhysics.h"
#include "game/ap/physics/TrailPhysics.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/luabind/AnyVector.h"
#include "game/luabind/ApFactory.h"
#include "lua/bind/Namespace.h"
#include "ovs/Log.h"

using namespace ap;
using namespace lua::bind;

namespace {

auto* createDummy(gfx::SceneNode* node, AnyVector point, bool swapsEnds) {
    // The node is passed on as it comes, null included, and the point keeps its third component.
    return lendNew<ActionPointPhysicsDummy>(node, point.xyz, swapsEnds);
}

auto* createShurikenAttack(AnyVector fingerUcs, AnyVector origin, AnyVector velocityUcs) {
    // All three are used flat: xy() drops the third component, so (3, 4, 9) becomes (3, 4).
    return lendNew<ShurikenAttackPhysics>(fingerUcs.xy(), origin.xy(), velocityUcs.xy());
}

/// Scripts pass a last number that has no effect: the speed comes from the parameters.
auto* createShurikenShoot(AnyVector direction, AnyVector start, float) {
    PhysicParam const* const params = requirePhysicsParams();
    // The arguments are evaluated before lendNew looks for a manager, so the parameters have to be
    // checked here first.
    return params ? lendNew<ShurikenShootPhysics>(direction.xy(), start.xy(), params->shootSpeed.value)
                  : nullptr;
}

auto* createTrailByPos(AnyVector start, float speed, float acceleration, float delay, float spread) {
    return lendNew<TrailPhysics>(start.xy(), speed, acceleration, delay, spread);
}

auto* createTrailByNode(gfx::SceneNode& node, AnyVector point, float speed, float acceleration, float delay,
                        float spread) {
    // The node's position is worked out once, at this call, even if no manager turns out to exist.
    // The trail gets the resulting position and not the node.
    return lendNew<TrailPhysics>(getPosFromNode(node, point.xyz), speed, acceleration, delay, spread);
}

auto* createTrailWithFlightTime(gfx::SceneNode& node, AnyVector point, float spread, float flightTime) {
    // Here a factory function makes the trail, not its constructor, so lendResultOf is used
    // directly. The node's position is then worked out only when there is a manager.
    return lendResultOf([&] {
        return TrailPhysics::createWithFlightTime(getPosFromNode(node, point.xyz), spread, flightTime);
    });
}

GatherPhysic* createGather(AnyVector start, gfx::SceneNode* node, AnyVector point, float time) {
    // The registration lets nil through for the node, but the constructor call below dereferences
    // it. The script gets null and a line in the log.
    if (!node) {
        OVS_LOG_ERROR(logChannel) << "GatherPhysic needs a node";
        return nullptr;
    }
    return lendNew<GatherPhysic>(start.xy(), *node, point.xyz, time);
}

auto* createShoot(AnyVector direction, AnyVector start, float speed) {
    return lendNew<ShootPhysics>(direction.xy(), start.xy(), speed);
}

auto* createShootZ(AnyVector start, AnyVector finish, float time, float startDepth, float finishDepth,
                   luax::Object const& onArrival) {
    return lendNew<ShootPhysicZ>(start.xy(), finish.xy(), time, startDepth, finishDepth, onArrival);
}

/// The source comes as an `IPhysics`, which is what a point's `getPhysics` gives.
ShootPhysicZ* createRicochet(IPhysics& source, AnyVector finish, float time, float depthChange,
                             luax::Object const& onArrival) {
    // The cast below checks nothing at run time, so the code has to prove the class first. A
    // source of another kind gives null, and nothing is logged.
    if (source.getCode() != PP_SHOOT_Z) {
        return nullptr;
    }
    auto const& flight = static_cast<ShootPhysicZ const&>(source);
    // The new flight is built from the source's, with its own finish, time and depth change.
    return lendResultOf(
        [&] { return ShootPhysicZ::createForRicochet(flight, finish.xy(), time, depthChange, onArrival); });
}

auto* createLoose(AnyVector start, float distance, float speed) {
    return lendNew<LoosePhysics>(start.xy(), distance, speed);
}

} // namespace

void registerApPhysicsBindings(lua_State* state) {
    Namespace space(state, "ap");

    // These methods are written against the interface, so they serve a script whichever physics a
    // point has.
    space.beginClass<IPhysics>("IPhysics")
        .base<IComponent>()
        .method<&IPhysics::update>("update")
        .method<&IPhysics::getSpeed>("getSpeed")
        .method<&IPhysics::getPos>("getPos")
        .method<&IPhysics::getFinishPos>("getFinishPos")
        .method<&IPhysics::getStartPos>("getStartPos")
        .method<&IPhysics::getDistance>("getDistance");

    space.beginClass<ActionPointPhysicsDummy>("ActionPointPhysicsDummy")
        .base<IPhysics>()
        .function<&createDummy, NilAllowed>("create");

    space.beginClass<ShurikenAttackPhysics>("ShurikenAttackPhysics")
        .base<IPhysics>()
        .function<&createShurikenAttack>("create");

    space.beginClass<ShurikenShootPhysics>("ShurikenShootPhysics")
        .base<IPhysics>()
        .function<&createShurikenShoot>("create");

    // Three ways to make one class: from a position, from a point on a node, or from such a point
    // with the flight time given in place of speed, acceleration and delay.
    space.beginClass<TrailPhysics>("TrailPhysics")
        .base<IPhysics>()
        .function<&createTrailByPos>("createByPos")
        .function<&createTrailByNode>("createByNode")
        .function<&createTrailWithFlightTime>("createByNodeFixedFlightTime");

    // NilAllowed matters for the node alone. The vectors still refuse nil, because
    // AnyVector::readFrom asks for a value.
    space.beginClass<GatherPhysic>("GatherPhysic")
        .base<IPhysics>()
        .function<&createGather, NilAllowed>("create");

    space.beginClass<ShootPhysics>("ShootPhysics").base<IPhysics>().function<&createShoot>("create");

    // Both functions end with the script's arrival callback. The vectors refuse nil here as well,
    // despite NilAllowed.
    space.beginClass<ShootPhysicZ>("ShootPhysicZ")
        .base<IPhysics>()
        .function<&createShootZ, NilAllowed>("create")
        .function<&createRicochet, NilAllowed>("createForRicochet");

    space.beginClass<LoosePhysics>("LoosePhysics").base<IPhysics>().function<&createLoose>("create");
}

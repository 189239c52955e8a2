/*
 * Keeps the numbered lists of points, a listener for each list, the physics parameters and the
 * components that scripts have made but not placed. Calls name a list by number, and most building
 * goes through the factories, which need the parameters to be set first. A factory that fails
 * gives null, which `setComponent` ignores, so the point keeps what it had. When the script state
 * closes, everything tied to it is dropped, but the points stay in their lists.
 */
#include "game/ap/Manager.h"

#include "game/ap/Factories.h"
#include "game/ap/LogChannel.h"
#include "game/ap/PhysicParam.h"
#include "game/target/Target.h"
#include "lua/system/System.h"
#include "ovs/Log.h"

namespace ap {

Manager::Manager() {
    target::Target::hitTestEvent().connect(this, &Manager::_onHitTest);
    lua::system::stateClosingEvent().connect(this, &Manager::_onStateClosing);
}

Manager::~Manager() {
    // Disconnected before anything is cleared, so that no event reaches a manager that is being
    // taken apart.
    lua::system::stateClosingEvent().disconnect(this, &Manager::_onStateClosing);
    target::Target::hitTestEvent().disconnect(this, &Manager::_onHitTest);
    clear();
}

int32_t Manager::addPoint(int list, gfx::SceneNode const* node, math::Vector3 const& position,
                          ComponentCode physicsCode, ComponentCode touchCode, ComponentCode generatorCode,
                          ComponentCode hitCode, char const* touchName) {
    PointList* const points = _findList(list);
    // There is no source point here, so a new point can't start with physics that needs one:
    // `PP_SHOOT`, for example, gives `INVALID_AP_ID`.
    PhysicsOrigin const origin{.node = node, .position = position};
    // Each test logs its own failure, and the first one that fails ends the chain. Nothing has
    // been built by then.
    if (!points || !requirePhysicsParams() || !origin.suffices(physicsCode)) {
        return INVALID_AP_ID;
    }
    if (points->isFull()) {
        OVS_LOG_WARNING(managerLogChannel) << "Action point list " << list << " is full";
        return INVALID_AP_ID;
    }

    // A code that the factories don't build leaves its slot empty, and the point is added all the
    // same.
    auto touch = createTouch(touchCode, nullptr, *_params, touchName);
    auto physics = createPhysics(physicsCode, origin, *_params);
    auto generator = createGenerator(generatorCode, *_params);
    auto hit = createHit(hitCode, *_params);
    auto point = mem::makeOwned<ActionPoint>(mem::defaultPool(), std::move(generator), std::move(physics),
                                             std::move(touch), std::move(hit), list);
    if (!point) {
        return INVALID_AP_ID;
    }
    // Read now, because the next line hands the point over to the list.
    int32_t const id = point->id();
    points->add(std::move(point));
    return id;
}

void Manager::removePoint(int list, int32_t id) {
    PointList* const points = _findList(list);
    if (!points) {
        return;
    }
    if (ActionPoint* const point = points->find(id)) {
        points->remove(*point);
    } else {
        OVS_LOG_WARNING(managerLogChannel) << "Trying to remove non-existing action point with id: " << id;
    }
}

ActionPoint* Manager::getPoint(int list, int32_t id) {
    PointList const* const points = _findList(list);
    return points ? points->find(id) : nullptr;
}

int Manager::countPoints(int list, ComponentCode code, PointState state) {
    int count = 0;
    if (PointList const* const points = _findList(list)) {
        points->forEach([&](ActionPoint const& point) {
            // The code's high half picks the slot, and then the whole code is compared: 0x20002
            // looks in the touch slot for `PTT_SPHERE`. A kind that doesn't exist finds no
            // component and counts nothing.
            IComponent const* const component = point.getComponent(kindOf(code));
            count += component && component->getCode() == code && point.getState() == state;
        });
    }
    return count;
}

void Manager::setActionPointComponent(ActionPoint& point, ComponentCode code, char const* name,
                                      math::Vector2 const* direction) {
    switch (kindOf(code)) {
    case ComponentKind::Physics:
        // Without a direction the point keeps its present heading. No node is passed, so
        // `PP_RADIAL` is refused here and the old physics stays.
        setPointPhysic(point, code, nullptr, math::vZero, direction ? *direction : point.getHeading());
        break;
    case ComponentKind::Touch:
        // The new touch is built while the old one is still in its slot, so `PTT_DUMMY` can take
        // over its finger.
        point.setComponent(requirePhysicsParams() ? createTouch(code, point.getTouch(), *_params, name)
                                                  : nullptr);
        break;
    case ComponentKind::Generator:
        point.setComponent(requirePhysicsParams() ? createGenerator(code, *_params) : nullptr);
        break;
    case ComponentKind::Hit:
        point.setComponent(requirePhysicsParams() ? createHit(code, *_params) : nullptr);
        break;
    case ComponentKind::Drawing:
        OVS_LOG_REPORT(logChannel) << "don't add drawing from set component";
        break;
    case ComponentKind::Trail:
        OVS_LOG_REPORT(logChannel) << "don't add trail from set component";
        break;
    // Sound ends here too, as do kinds that don't exist.
    default:
        logUnexpectedCode(code, ovs::MSG_REPORT);
    }
}

void Manager::setPointPhysic(ActionPoint& point, ComponentCode code, gfx::SceneNode const* node,
                             math::Vector3 const& position, math::Vector2 const& direction) {
    if (kindOf(code) != ComponentKind::Physics) {
        logUnexpectedCode(code, ovs::MSG_ERROR);
    } else if (requirePhysicsParams()) {
        // The point is its own source: the new physics reads place and finger while the old
        // physics is still attached, and only then replaces it. Removing the old one first would
        // make it start from (0, 0).
        point.setComponent(createPhysics(code, {&point, node, position, direction}, *_params));
    }
}

void Manager::setPointDrawing(ActionPoint& point, ComponentCode code, char const* movie,
                              drawing::SubMovies const& subMovies) {
    if (kindOf(code) != ComponentKind::Drawing) {
        logUnexpectedCode(code, ovs::MSG_REPORT);
    } else if (requirePhysicsParams()) {
        point.setComponent(createDrawing(code, movie, *_params, subMovies));
    }
}

void Manager::setPointTrail(ActionPoint& point, ComponentCode code, char const* texture, float widthScale,
                            gfx::Color const& color) {
    // There is no check of the kind, since `createTrail` reports any code that isn't a trail it
    // builds.
    point.setComponent(createTrail(code, texture, color, widthScale));
}

void Manager::setComponentToActionPoint(ActionPoint& point, IComponent& component) {
    // A component that is already in place is no longer loose, so without this test it would be
    // reported as owned.
    if (point.getComponent(component.getKind()) == &component) {
        return;
    }
    // `countPoints` finds the slot through the code, so a touch with a physics code would be
    // sought in the wrong slot. A refused component stays loose.
    if (!component.hasCodeOfOwnKind()) {
        logUnexpectedCode(component.getCode(), ovs::MSG_ERROR);
    } else if (ComponentPtr<> taken = _looseComponents.take(component)) {
        point.setComponent(std::move(taken));
    } else {
        OVS_LOG_ERROR(logChannel) << "The component has an owner already";
    }
}

void Manager::setPhysicsParams(luax::Object const& table) {
    // The old parameters go first. If memory then runs out there are none, and
    // `requirePhysicsParams` reports that at the next use.
    releasePhysicsParams();
    _params = mem::makeOwned<PhysicParam>(mem::defaultPool(), table, true);
}

void Manager::releasePhysicsParams() {
    _params.reset();
}

// Logs the lack itself, so callers need only test for null.
PhysicParam const* Manager::requirePhysicsParams() const {
    if (!_params) {
        OVS_LOG_ERROR(logChannel) << "The physics parameters are not set";
    }
    return _params.get();
}

void Manager::registerListener(int list, luax::Object const& listener) {
    if (!_isListNumber(list)) {
        return;
    }
    // `exchange` gives back the listener that was there before; if that was empty, this is the
    // first one.
    bool const isFirst = !std::exchange(_listeners[list - 1], Listener(listener));
    inp::TouchDevice const* const device = inp::findTouchDevice();
    if (list == playerList && isFirst && device) {
        // Marks the fingers that came down before the player's list had a listener. Replacing a
        // listener later leaves the mark alone.
        _latestUnheardFinger = device->getLatestFinger();
    }
}

Listener Manager::getListener(int list) const {
    // A wrong number is logged and gives an empty listener, which handles no event.
    return _isListNumber(list) ? _listeners[list - 1] : Listener();
}

void Manager::setPointsActiveZone(math::Vector2 const& centreUcs, float radiusUcs) {
    _zoneCentreUcs = centreUcs;
    _zoneRadiusUcs = radiusUcs;
}

void Manager::clear() {
    for (PointList& points : _lists) {
        points.clear();
    }
    _looseComponents.clear();
    _textures->clear();
}

bool Manager::_isListNumber(int list) {
    // Lists count from 1 and the arrays from 0, so list 1 is element 0, and 0 must be refused
    // before anyone subtracts.
    if (list < 1 || list > listCount) {
        OVS_LOG_ERROR(managerLogChannel) << "There is no action point list " << list;
        return false;
    }
    return true;
}

PointList* Manager::_findList(int list) {
    return _isListNumber(list) ? &_lists[list - 1] : nullptr;
}

// Unlike `clear`, this keeps the points and makes them give up only their script values. Since the
// listeners are emptied too, the next one registered for the player's list counts as the first
// again.
void Manager::_onStateClosing() {
    releasePhysicsParams();
    _listeners = {};
    _zoneRadiusUcs = noZone;
    _looseComponents.clear();
    for (PointList& points : _lists) {
        points.releaseScriptValues();
    }
}

} // namespace ap

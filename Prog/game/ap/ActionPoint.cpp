/*
 * Runs one touch target through its life: new, appearing, active, disappearing, dead. Activation
 * resets the generator, and each update then runs the generator first; physics and trail stand
 * still until it is ready. The generator calls back to start the drawing, and the drawing reports
 * the end of its appearing or disappearing, which moves the life on. Without a drawing, a
 * deactivated point dies straight away.
 */
#include "game/ap/ActionPoint.h"

#include "game/ap/screen/ScreenCoordinates.h"
#include "game/ap/sound/SoundDummy.h"
#include "luax/Native.h"

namespace ap {

ActionPoint::ActionPoint(ComponentPtr<IGenerator> generator, ComponentPtr<IPhysics> physics,
                         ComponentPtr<ITouch> touch, ComponentPtr<hit::IHit> hit, int listNumber)
    : _listNumber(listNumber) {
    setComponent(std::move(physics));
    setComponent(std::move(touch));
    setComponent(std::move(generator));
    setComponent(std::move(hit));
    setComponent(makeComponent<sound::SoundDummy>());
}

void ActionPoint::setComponent(ComponentPtr<> component) {
    if (!component) {
        return;
    }
    // Read before the move below, which leaves `component` null.
    ComponentKind const kind = component->getKind();
    ComponentPtr<>& slot = _components[_slotOf(kind)];
    // The assignment retires the component that was in the slot.
    slot = std::move(component);
    slot->attach(this);
    if (kind == ComponentKind::Drawing && _life == Life::Disappearing) {
        // The old one can't report its end any more.
        getDrawing()->disappear();
    }
}

IComponent* ActionPoint::getComponent(ComponentKind kind) const {
    // A kind of 0 wraps round to a huge slot number and 8 gives slot 7, so this one test rejects
    // both.
    return _slotOf(kind) < _components.size() ? _components[_slotOf(kind)].get() : nullptr;
}

PointState ActionPoint::getState() const {
    if (_life == Life::New) {
        return PS_INACTIVE;
    }
    // A disappearing point already counts as dead for scripts, though it is still rendered and
    // `isGone` is false.
    return _life == Life::Appearing || _life == Life::Active ? PS_ACTIVE : PS_DEAD;
}

void ActionPoint::activate() {
    if (_life != Life::New) {
        return;
    }
    _life = Life::Appearing;
    if (inp::TouchDevice const* const device = inp::findTouchDevice()) {
        // `isNewTo` compares against this, so fingers that are down already can be told from later
        // ones.
        _latestOlderFinger = device->getLatestFinger();
    }
    if (IGenerator* const generator = getGenerator()) {
        generator->reset();
    }
    if (sound::ISound* const sound = getSound()) {
        sound->pointActivate();
    }
}

void ActionPoint::deactivate() {
    if (!_isGeneratorReady()) {
        // Nothing has been shown yet, so there is no disappearing to wait for and no sound to
        // play.
        _life = Life::Dead;
        return;
    }
    // Set before the drawing is told, since a drawing that ends at once calls `onDrawingFinished`,
    // which must find this state.
    _life = Life::Disappearing;
    if (IDrawing* const drawing = getDrawing()) {
        drawing->disappear();
    } else {
        // Nothing else would ever take the point out of its list.
        onDrawingFinished();
    }
    if (sound::ISound* const sound = getSound()) {
        sound->pointDeactivate();
    }
}

void ActionPoint::withdraw() {
    _life = Life::Dead;
    if (IDrawing* const drawing = getDrawing()) {
        drawing->leaveScene();
    }
    // The old one ends its loop.
    setComponent(makeComponent<sound::SoundDummy>());
}

void ActionPoint::startAppearing() {
    if (IDrawing* const drawing = getDrawing()) {
        drawing->appear();
    }
}

void ActionPoint::onDrawingFinished() {
    // Other states ignore the report, so a late one can't revive a dead point.
    if (_life == Life::Appearing) {
        _life = Life::Active;
    } else if (_life == Life::Disappearing) {
        _life = Life::Dead;
    }
}

void ActionPoint::update(float dt) {
    if (getState() != PS_ACTIVE) {
        return;
    }
    if (IGenerator* const generator = getGenerator()) {
        generator->update(dt);
    }
    // Asked after the generator's update, so physics already moves in the frame in which it
    // becomes ready.
    if (!_isGeneratorReady()) {
        return;
    }
    if (IPhysics* const physics = getPhysics()) {
        physics->update(dt);
    }
    if (trail::ITrail* const trail = getTrail()) {
        trail->update(dt);
    }
}

void ActionPoint::touchTest(TouchRecord const& touch) {
    if (ITouch* const component = getTouch()) {
        component->touchTest(touch);
    }
}

void ActionPoint::render(cam::Camera*) {
    if (_life == Life::New || _life == Life::Dead) {
        return;
    }
    if (trail::ITrail* const trail = getTrail()) {
        trail->render();
    }
    if (IDrawing* const drawing = getDrawing()) {
        drawing->render();
    }
}

math::Vector2 ActionPoint::getPos() const {
    return screenToUCS(getScreenPos());
}

FlightPath ActionPoint::getFlightPath() const {
    IPhysics const* const physics = getPhysics();
    return physics ? FlightPath{physics->getStartPos(), physics->getPos(), physics->getFinishPos()}
                   : FlightPath();
}

void ActionPoint::increaseWeight(int32_t amount) {
    // Unsigned, so that an overflow wraps.
    _weight = static_cast<int32_t>(static_cast<uint32_t>(_weight) + static_cast<uint32_t>(amount));
}

luax::Object pointToLua(ActionPoint* point) {
    return luax::fromNative(point);
}

} // namespace ap

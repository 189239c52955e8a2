/*
 * Keeps circles and lines that hang on the matrices of scene objects, and works out their places
 * on the screen at each use, since objects and camera move. A hit test first lets the listeners of
 * one event, shared by all targets, do their own tests, then checks the touches against the
 * circles. Areas whose matrix has gone stay in the list and are passed over.
 */
#include "game/target/Target.h"

#include "game/ap/screen/ScreenCoordinates.h"
#include "gmd/Manager.h"
#include "gmd/ScreenPrimitives.h"
#include "luax/Function.h"
#include "math/Intersection.h"
#include "ovs/Log.h"

namespace target {
namespace {

gmd::Primitive* makeOutline(Target::Area const& area) {
    constexpr gfx::Argb red = 0xFFFF0000;
    if (area.lineLength == 0) {
        return gmd::CircleScreen::create()
            ->pos(area.screenCentre())
            ->size(Target::getAreaScreenRadius(area))
            ->color(red);
    }
    // Unlike the circle, a line is placed in UCS, so its pixels are converted back.
    return gmd::LineUcs::create()
        ->from(ap::screenToUCS(area.screenCentre()))
        ->to(ap::screenToUCS(area.screenLineEnd()))
        ->color(red);
}

} // namespace

math::Vector2 Target::Area::screenCentre() const {
    return ap::getPosFromNode(*transform.get(), centre);
}

math::Vector2 Target::Area::screenLineEnd() const {
    return ap::getPosFromNode(*transform.get(), centre + math::vUnitY * lineLength);
}

cstl::Event1<Target*>& Target::hitTestEvent() {
    static cstl::Event1<Target*> event;
    return event;
}

Target::Target() {
    _areas.setCapacity(maxAreas);
}

void Target::addArea(math::Matrix43 const& transform, math::Vector3 const& centre, float radius,
                     float lineLength, char const* text, luax::Object transformHandle) {
    _areas.push_back({&transform, std::move(transformHandle), centre, radius, lineLength, text});
}

void Target::detectHit(luax::Object const* callback) {
    // Whatever is called from here may destroy the target.
    cstl::WeakPtr<Target> const self = this;
    hitTestEvent().emit(this);
    if (!callback) {
        return;
    }
    luax::Function const function = callback->toFunction(true);
    if (!function) {
        OVS_LOG_ERROR("Target") << "Not a function passed tp detectHit";
        return;
    }
    // Areas that the function adds wait for the next call.
    cstl::VectorFixArray<Touch const*, inp::TouchDevice::maxTouches> hitting;
    for (Touch const& touch : inp::currentTouches()) {
        if (self && _isCrossedBy(touch)) {
            hitting.push_back(&touch);
        }
    }
    for (Touch const* const touch : hitting) {
        // Tested again, as the call before may have cleared the areas or destroyed the target: if
        // touches 1 and 2 hit and the function clears all at 1, it isn't called for 2. The check
        // of self goes first, since the method reads the target's areas.
        if (self && _isCrossedBy(*touch)) {
            function.call(touch->id);
        }
    }
}

bool Target::_isCrossedBy(Touch const& touch) const {
    math::Vector2 const from = ap::UCSToScreen(touch.previousPosition());
    math::Vector2 const to = ap::UCSToScreen(touch.position());
    // Tests the whole stroke, so a fast finger can't jump over a circle: moving from x 100 to 300
    // it hits one at 200 with radius 20, though neither end is inside. Lines never hit here.
    return std::ranges::any_of(_areas, [&](Area const& area) {
        return area.isPlaced() && area.lineLength == 0 &&
               math::segmentTouchesCircle2D(from, to, area.screenCentre(), getAreaScreenRadius(area));
    });
}

void Target::debugDraw() const {
    constexpr float secondsShown = 0.05f;

    gmd::Manager* const drawing = gmd::Manager::instance();
    for (Area const& area : _areas) {
        if (drawing && area.isPlaced()) {
            drawing->put(makeOutline(area))->lifetime(secondsShown);
        }
    }
}

std::optional<math::Vector2> Target::getAreaCenter(int index) const {
    if (index < 0 || static_cast<uint32_t>(index) >= _areas.size() || !_areas[index].isPlaced()) {
        return std::nullopt;
    }
    return _areas[index].screenCentre();
}

float Target::getAreaScreenRadius(Area const& area) {
    if (area.radius == 0 || !area.isPlaced()) {
        return 0;
    }
    math::Vector2 const centre = area.screenCentre();
    auto const radiusAlong = [&](math::Vector3 const& axis) {
        return math::distance(centre,
                              ap::getPosFromNode(*area.transform.get(), area.centre + axis * area.radius));
    };
    // Both radii are measured on the screen, so the transform's scale and turn count. An axis that
    // points towards the camera looks short; with 30 and 4 pixels the result is 30.
    return std::max(radiusAlong(math::vUnitX), radiusAlong(math::vUnitY));
}

} // namespace target

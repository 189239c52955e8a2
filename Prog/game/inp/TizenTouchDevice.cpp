/*
 * Feeds the platform's touch events into the touch device, connected from construction to
 * destruction if the platform glue exists. Events are posted as actions, and take effect in the
 * device's next `update`.
 */
#include "game/inp/TizenTouchDevice.h"

namespace inp {
namespace {

using os::tizen::Tackle;

TouchDevice::Action::Type actionType(Tackle::Touch::Action action) {
    switch (action) {
    case Tackle::Touch::Pressed:
        return TouchDevice::Action::Begin;
    case Tackle::Touch::Moved:
        return TouchDevice::Action::Move;
    // Whatever is neither a press nor a move lifts the finger.
    default:
        return TouchDevice::Action::End;
    }
}

} // namespace

TizenTouchDevice::TizenTouchDevice(Manager& manager) : TouchDevice(manager) {
    if (Tackle* const tackle = Tackle::instance()) {
        tackle->touchEvent.connect(this, &TizenTouchDevice::_onTouchEvent);
    }
}

TizenTouchDevice::~TizenTouchDevice() {
    if (Tackle* const tackle = Tackle::instance()) {
        tackle->touchEvent.disconnect(this, &TizenTouchDevice::_onTouchEvent);
    }
}

void TizenTouchDevice::_onTouchEvent(Tackle::Touch const& touch) {
    // The last 0 is the buttons: touches from here hold none.
    rpc_applyTouchAction({actionType(touch.action), touch.pointId, touch.time, touch.x, touch.y, 0});
}

} // namespace inp

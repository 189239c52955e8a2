#pragma once

#include "game/inp/Manager.h"
#include "game/inp/TouchDevice.h"

namespace support {

/// The input manager, with fingers to put on its touch device. Positions are fractions of the screen, and
/// nothing shows before `update`.
class TouchScreen {
public:
    using Action = inp::TouchDevice::Action;

    void press(uint32_t id, float x, float y) const { _post(Action::Begin, id, x, y); }
    void move(uint32_t id, float x, float y) const { _post(Action::Move, id, x, y); }
    void release(uint32_t id, float x, float y) const { _post(Action::End, id, x, y); }
    void update() const { manager->update(); }

    inp::TouchDevice& device() const { return *inp::findTouchDevice(); }

    crt::ComponentUse<inp::Manager> manager;
    /// Of the actions to come, in seconds.
    float time = 0;

private:
    void _post(Action::Type type, uint32_t id, float x, float y) const {
        device().rpc_applyTouchAction({type, id, time, x, y, 0});
    }
};

} // namespace support

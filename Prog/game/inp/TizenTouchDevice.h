#pragma once

#include "game/inp/TouchDevice.h"
#include "os/tizen/Tackle.h"

namespace inp {

/// The touch device, fed by the platform. Without the platform glue it has only what is posted to it.
class TizenTouchDevice final : public TouchDevice {
public:
    explicit TizenTouchDevice(Manager& manager);
    ~TizenTouchDevice() override;

private:
    void _onTouchEvent(os::tizen::Tackle::Touch const& touch);
};

} // namespace inp

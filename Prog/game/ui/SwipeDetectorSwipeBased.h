#pragma once

#include "game/inp/EventGroup.h"
#include "game/inp/TouchDevice.h"
#include "game/ui/ISwipeDetector.h"

namespace ui {

/// For a platform that recognises swipes itself, and posts them to the touch device.
class SwipeDetectorSwipeBased final : public ISwipeDetector {
public:
    SwipeDetectorSwipeBased();

    void update(uint32_t milliseconds, InputCursor const& cursor) override;

private:
    int _direction(inp::TouchDevice::SwipeDirection negative,
                   inp::TouchDevice::SwipeDirection positive) const;

    inp::EVENT_GROUP _group;
    std::array<inp::EVENT*, inp::TouchDevice::SwipeDirectionCount> _swipes;
};

} // namespace ui

#pragma once

#include "game/inp/Event.h"

// The events that read the touch device, which must outlive them. With a null one they never signal.
namespace inp {

class TouchDevice;

/// On in a frame in which the device reports a swipe in this direction.
class SwipeEvent final : public EVENT {
public:
    SwipeEvent(EVENT_GROUP* group, TouchDevice const* device, uint32_t direction)
        : EVENT(group), _device(device), _direction(direction) {}

private:
    void evaluate(float dt) override;

    TouchDevice const* _device;
    uint32_t _direction;
};

/// On while a listed touch lies in a rectangle, edges included. The sizes may be negative.
class TouchEvent final : public EVENT {
public:
    TouchEvent(EVENT_GROUP* group, TouchDevice const* device, float x, float y, float width, float height);

private:
    void evaluate(float dt) override;

    TouchDevice const* _device;
    math::Vector2 _min;
    math::Vector2 _max;
};

} // namespace inp

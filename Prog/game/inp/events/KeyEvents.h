#pragma once

#include "game/inp/Event.h"
#include "game/inp/events/KeySource.h"

// The events that read keys. Their value rises from just above 0 at the press threshold to 1.
namespace inp {

/// On above the press threshold and off below the release threshold, in either direction. In between it stays
/// as it is.
class EVENT_KEY final : public EVENT {
public:
    EVENT_KEY(EVENT_GROUP* group, KeySource source, int code, float press, float release)
        : EVENT(group), _source(source), _code(code), _press(press), _release(release) {}

    void setThresholds(float press, float release) {
        _press = press;
        _release = release;
    }

private:
    void evaluate(float dt) override;

    KeySource _source;
    int _code;
    float _press;
    float _release;
};

/// An event that is on while a key of any keyboard is down. The group owns it.
inline EVENT* createKeyEvent(EVENT_GROUP& group, int code) {
    constexpr float pressThreshold = 0.4f;
    constexpr float releaseThreshold = 0.15f;
    return new EVENT_KEY(&group, DeviceType::Keyboard, code, pressThreshold, releaseThreshold);
}

/// Signals for one frame when the key is pressed well in, and again after each interval while it stays so.
/// Negative values count as released.
class EVENT_KEY_INTERRUPT : public EVENT {
public:
    EVENT_KEY_INTERRUPT(EVENT_GROUP* group, KeySource source, int code, float interval, float press,
                        float release)
        : EVENT(group), _source(source), _code(code), _press(press), _release(release), _interval(interval) {}

protected:
    /// Sets `value` from the key.
    virtual void readKey();

    KeySource _source;
    int _code;
    float _press;
    float _release;

private:
    void evaluate(float dt) final;

    float _interval;
    float _timer = 0;
};

/// The same for keys that report whole steps in either direction. A negative step shows in the value's sign,
/// and doesn't signal.
class EVENT_KEY_UNI_INTERRUPT final : public EVENT_KEY_INTERRUPT {
public:
    using EVENT_KEY_INTERRUPT::EVENT_KEY_INTERRUPT;

private:
    void readKey() override;
};

/// Four keys as a stick. The value is its deflection, measured from the edge of a round dead zone.
class EVENT_JOYSTICK final : public EVENT {
public:
    EVENT_JOYSTICK(EVENT_GROUP* group, KeySource source, int up, int down, int left, int right,
                   float deadZone)
        : EVENT(group),
          _source(source),
          _up(up),
          _down(down),
          _left(left),
          _right(right),
          _deadZone(deadZone) {}

private:
    void evaluate(float dt) override;

    KeySource _source;
    int _up;
    int _down;
    int _left;
    int _right;
    float _deadZone;
};

} // namespace inp

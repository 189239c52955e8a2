#pragma once

#include "math/Vector.h"

#include <cstdint>

namespace inp {

class EVENT_GROUP;

/// A signal that is worked out once a frame, from keys, touches or other events; "events/" has the kinds.
/// Make one with `new`: its group owns it. An event must not be read after one that it builds on has been
/// deleted. UI thread only.
class EVENT {
public:
    EVENT(EVENT const&) = delete;
    EVENT& operator=(EVENT const&) = delete;
    virtual ~EVENT();

    /// Evaluates the event unless that has been done in this frame of the group, and answers `state`.
    bool refresh();

    /// Whether it signals in this frame.
    bool state = false;
    /// How strongly, in x; the kinds with two axes also use y.
    math::Vector4 value = math::v4Zero;

protected:
    explicit EVENT(EVENT_GROUP* group);

    virtual void evaluate(float dt) = 0;

    void switchOff() { set(false, 0, 0); }

    void set(bool on, float x, float y) {
        state = on;
        value.x = x;
        value.y = y;
    }

    void signal(math::Vector4 const& newValue) {
        state = true;
        value = newValue;
    }

    EVENT_GROUP& group() const { return *_group; }

private:
    EVENT_GROUP* _group;
    uint32_t _evaluatedFrame = 0;
};

} // namespace inp

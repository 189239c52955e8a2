#pragma once

#include "game/inp/Event.h"
#include "gmp/Collection.h"

namespace inp {

class Manager;

/// Owns a graph of events and advances it. UI thread only.
///
///     EVENT* const key = new EVENT_KEY(&group, DeviceType::Keyboard, code, 0.4f, 0.15f);
///     EVENT* const pressed = new EVENT_SINGLE_FRONT(&group, key);
///     ...
///     group.update(dt);
///     if (pressed->refresh()) { ... }
///
/// An event beyond the capacity is logged. It is evaluated only when somebody reads it.
class EVENT_GROUP final : private gmp::COLLECTION<EVENT> {
public:
    /// Without a manager, keys that are named by a device type read 0.
    EVENT_GROUP(Manager* manager, size_t capacity) : COLLECTION(capacity, "InputEvents"), _manager(manager) {}
    ~EVENT_GROUP();

    Manager* getManager() const { return _manager; }

    /// Begins a frame and evaluates every event.
    void update(float dt);

private:
    friend EVENT;

    void _adopt(EVENT* event);
    void _forget(EVENT* event);

    Manager* _manager;
    uint32_t _frameNumber = 0;
    float _timeStep = 0;
    /// Those that found no place.
    std::vector<EVENT*> _surplus;
};

} // namespace inp

#pragma once

#include "anim/Event.h"

namespace anim {

/// Events are followed by name, from one dispatch to the next.
enum class EventPhase : uint32_t { Started, Continuing, Ended };

/// Hears a network's events. It must be removed from the network before it dies.
class Listener {
public:
    virtual ~Listener() = default;

    /// May add and remove listeners, itself included, and may destroy the network or unload its image.
    virtual void onEvent(Event const& event, EventPhase phase) = 0;
};

} // namespace anim

#pragma once

#include "anim/Event.h"
#include "cstl/ArrayPooled.h"

namespace anim {

struct FiredEvent {
    Event const* event;
    /// From the start of the step to that of the event; 0 when the event was running already.
    float offset;
};

/// The events that one evaluation has passed. It allocates only when it is made, and drops what doesn't fit.
class FiredEvents {
public:
    explicit FiredEvents(uint32_t capacity) { _entries.setCapacity(capacity); }

    void add(Event const& event, float offset) { _entries.push_back({&event, offset}); }
    void clear() { _entries.clear(); }

    uint32_t count() const { return _entries.size(); }
    uint32_t capacity() const { return _entries.capacity(); }
    std::span<FiredEvent const> entries() const { return {_entries.data(), _entries.size()}; }

private:
    cstl::ArrayPooled<FiredEvent> _entries;
};

} // namespace anim

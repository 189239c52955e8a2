#pragma once

#include "anim/Event.h"
#include "cstl/ArrayPooled.h"

namespace anim {

struct FiredEvent {
    Event const* event;
    /// From the start of the step to that of the event; 0 when the event was running already.
    float offset;
    /// Belongs to a state that has just been entered: it starts, although one of its name may be active.
    bool isNew = false;
};

/// The events that one evaluation has passed. It allocates only when it is made, and drops what doesn't fit.
class FiredEvents {
public:
    explicit FiredEvents(uint32_t capacity) { _entries.setCapacity(capacity); }

    void add(Event const& event, float offset) { _entries.push_back({&event, offset}); }
    void clear() { _entries.clear(); }
    /// Those from this index on.
    void markNew(uint32_t from) {
        for (FiredEvent& entry : std::span(_entries.data(), _entries.size()).subspan(from)) {
            entry.isNew = true;
        }
    }

    uint32_t count() const { return _entries.size(); }
    uint32_t capacity() const { return _entries.capacity(); }
    std::span<FiredEvent const> entries() const { return {_entries.data(), _entries.size()}; }

private:
    cstl::ArrayPooled<FiredEvent> _entries;
};

} // namespace anim

#pragma once

#include "cstl/VectorFixArray.h"
#include "net/lobby/Room.h"
#include "thread/CriticalSection.h"

namespace net::lobby {

/// The rooms that one search has found. The lobby thread fills it and the lobby's owner reads it.
/// Each function locks by itself; hold the lock to keep the rooms from changing across several.
class ResultSlot {
public:
    static constexpr size_t capacity = 128;

    void lock() const { _lock.lock(); }
    void unlock() const { _lock.unlock(); }

    /// False when the slot is full.
    bool add(RoomPtr room) {
        thread::ScopedLock guard(_lock);
        return _rooms.push_back(std::move(room));
    }

    void clear() {
        thread::ScopedLock guard(_lock);
        _rooms.clear();
    }

    uint32_t roomCount() const {
        thread::ScopedLock guard(_lock);
        return _rooms.size();
    }

    /// Null beyond the count.
    RoomPtr room(uint32_t index) const {
        thread::ScopedLock guard(_lock);
        return index < _rooms.size() ? _rooms[index] : nullptr;
    }

private:
    mutable thread::CriticalSection _lock;
    cstl::VectorFixArray<RoomPtr, capacity> _rooms;
};

} // namespace net::lobby

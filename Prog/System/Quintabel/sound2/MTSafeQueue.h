#pragma once

#include "sound2/FixedStore.h"

#include <atomic>
#include <bit>
#include <optional>

namespace sound2 {

/// A bounded queue that any number of threads push to and pop from, without locks or allocation.
///
/// The values wait in a store, and a ring carries their indices. The ring can't overflow, since it has a slot
/// for every value. A thread that finds another's step half done finishes it, so nobody waits for anybody.
template <class T, uint32_t capacity>
class MTSafeQueue {
public:
    MTSafeQueue() : _values("MTSafeQueue values pool") {}

    ~MTSafeQueue() {
        while (tryPop()) {
        }
    }

    /// False, with the value dropped, when the queue is full.
    bool tryPush(T value) {
        T* const stored = _values.create(std::move(value));
        if (!stored) {
            return false;
        }
        for (;;) {
            uint64_t position = _tail;
            uint64_t expected = _word(position, empty);
            bool const isOurs = _slot(position).compare_exchange_strong(
                expected, _word(position, _values.indexOf(stored) + 1));
            // Whoever filled the slot, the tail belongs behind it.
            _tail.compare_exchange_strong(position, position + 1);
            if (isOurs) {
                return true;
            }
        }
    }

    std::optional<T> tryPop() {
        for (;;) {
            uint64_t position = _head;
            uint64_t word = _slot(position);
            if (word == _word(position, empty)) {
                return std::nullopt;
            }
            auto const content = static_cast<uint32_t>(word & contentMask);
            bool const isOurs =
                word == _word(position, content) &&
                _slot(position).compare_exchange_strong(word, _word(position + capacity, empty));
            _head.compare_exchange_strong(position, position + 1);
            if (isOurs) {
                return _take(_values.at(content - 1));
            }
        }
    }

    /// A snapshot, when other threads are at work.
    uint32_t freeCount() const { return _values.freeCount(); }

private:
    static constexpr uint32_t empty = 0;
    static constexpr int contentBits = std::bit_width(capacity);
    static constexpr uint64_t contentMask = (uint64_t{1} << contentBits) - 1;

    /// A slot holds a value's index plus one, tagged with the lap of the ring so that a stale exchange fails.
    static uint64_t _word(uint64_t position, uint32_t content) {
        return position / capacity << contentBits | content;
    }

    std::atomic<uint64_t>& _slot(uint64_t position) { return _slots[position % capacity]; }

    T _take(T* stored) {
        T value = std::move(*stored);
        _values.destroy(stored);
        return value;
    }

    FixedStore<T, capacity> _values;
    std::atomic<uint64_t> _slots[capacity] = {};
    std::atomic<uint64_t> _head = 0;
    std::atomic<uint64_t> _tail = 0;
};

} // namespace sound2

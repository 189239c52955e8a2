/*
 * Queues messages in one block cut into equal slots, while a ring of spans records the filled ones
 * in order. `push` copies in at the back and `pop` copies out at the front, with `onOverflow`
 * deciding what happens when the queue is full. The lock has to be re-entrant, since `pop` calls
 * `peek` while holding it and an `onOverflow` override may pop.
 */
#include "con/Pool.h"

#include "trace/Profile.h"

namespace con {
namespace {

/// Far from the ids of the real pools.
constinit std::atomic<uint32_t> nextPoolId = 0xC0000000;

} // namespace

POOL::POOL(uint32_t capacity, uint32_t maxMessageSize, char const* name)
    : _id(nextPoolId++), _maxMessageSize(maxMessageSize) {
    // Multiplied in 64 bits: 65536 messages of 65536 bytes would wrap to 0 in 32, but here make
    // 2^32 and are refused.
    uint64_t const size = uint64_t{capacity} * maxMessageSize;
    if (size == 0 || size > UINT32_MAX || !_messages.setCapacity(capacity)) {
        return;
    }
    _block = mem::allocateArray<std::byte>(mem::defaultPool(), size);
    if (_block) {
        tq::profile::onPoolCreated(_id, 0, _block, size, "con::_PoolImp", name);
    }
}

POOL::~POOL() {
    if (_block) {
        tq::profile::onPoolDestroyed(_id);
        mem::freeArray(mem::defaultPool(), _block);
    }
}

bool POOL::push(cstl::Bytes message, void const* codeAddr) {
    if (!isReady() || message.empty() || message.size() > _maxMessageSize) {
        return false;
    }
    thread::ScopedLock const lock(_lock);
    if (_messages.full()) {
        if (OverflowPolicy const policy = onOverflow(message); policy != DropOldest) {
            // `DropNewest` loses the message yet returns true; `Refuse` returns false.
            return policy == DropNewest;
        }
    }
    // Asked again, because `onOverflow` may have popped.
    if (_messages.full()) {
        _removeOldest(codeAddr);
    }
    // Messages leave only from the front, so slots come free in the order they were filled. With
    // three slots filled as 0, 1, 2 the next is 0 again, which the oldest message must have left
    // by now.
    std::byte* const slot = _slot(std::exchange(_nextSlot, (_nextSlot + 1) % _messages.capacity()));
    std::ranges::copy(message, slot);
    _messages.push_back({slot, message.size()});
    tq::profile::onAlloc(codeAddr, _id, slot, message.size());
    return true;
}

std::optional<size_t> POOL::pop(std::span<std::byte> buffer, void const* codeAddr) {
    thread::ScopedLock const lock(_lock);
    std::optional<size_t> const length = peek(buffer);
    // False for an empty queue and also for a message that didn't fit, as an empty optional
    // compares less than any value. Such a message stays at the front.
    if (length > 0u) {
        _removeOldest(codeAddr);
    }
    return length;
}

std::optional<size_t> POOL::peek(std::span<std::byte> buffer) const {
    thread::ScopedLock const lock(_lock);
    cstl::Bytes const message = _messages.empty() ? cstl::Bytes() : _messages.front();
    if (message.size() > buffer.size()) {
        return std::nullopt;
    }
    std::ranges::copy(message, buffer.begin());
    return message.size();
}

void POOL::_removeOldest(void const* codeAddr) {
    // Reported before the removal, while the front can still be read. The queue must not be empty.
    tq::profile::onSizedFree(codeAddr, _id, _messages.front().data(), _messages.front().size());
    _messages.pop_front();
}

} // namespace con

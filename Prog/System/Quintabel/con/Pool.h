#pragma once

#include "cstl/ByteReader.h"
#include "cstl/RingDequePooled.h"
#include "mem/CallSite.h"
#include "thread/CriticalSection.h"

#include <optional>

namespace con {

/// A bounded queue of messages, for handing them from the network's threads to another. Any thread may use
/// it. The memory monitor sees it as a pool, and its messages as blocks.
class POOL {
public:
    enum OverflowPolicy { DropNewest, DropOldest, Refuse };

    POOL(uint32_t capacity, uint32_t maxMessageSize, char const* name);
    virtual ~POOL();

    /// False for a size of 0 or one that can't be had. Such a pool takes no message.
    bool isReady() const { return _block != nullptr; }

    /// False for an empty or oversized message, and for one that `onOverflow` refuses.
    bool push(cstl::Bytes message, void const* codeAddr = mem::callSite());

    /// Copy the oldest message and give its length; 0 when there is none, and nothing when it doesn't fit.
    std::optional<size_t> pop(std::span<std::byte> buffer, void const* codeAddr = mem::callSite());
    std::optional<size_t> peek(std::span<std::byte> buffer) const;

protected:
    /// Asked, under the pool's lock, when `message` finds it full.
    virtual OverflowPolicy onOverflow(cstl::Bytes /*message*/) { return DropOldest; }

private:
    std::byte* _slot(uint32_t index) const { return _block + size_t{index} * _maxMessageSize; }
    void _removeOldest(void const* codeAddr);

    uint32_t const _id;
    uint32_t const _maxMessageSize;
    std::byte* _block = nullptr;
    cstl::RingDequePooled<cstl::Bytes> _messages; ///< each in a slot of the block
    uint32_t _nextSlot = 0;
    mutable thread::CriticalSection _lock;
};

} // namespace con

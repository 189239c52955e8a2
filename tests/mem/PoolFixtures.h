#pragma once

#include "mem/CreatePool.h"
#include "mem/New.h"
#include "tests/support/ScopedArguments.h"

#include <string>

namespace support {

/// A pool on the stack, with one handle that lasts as long as this object.
template <class P>
class LocalPool {
public:
    template <class... Args>
    explicit LocalPool(Args&&... args) : _handle(new (_storage) P(std::forward<Args>(args)...)) {}

    P* operator->() const { return static_cast<P*>(_handle.get()); }
    mem::PoolPtr const& handle() const { return _handle; }

private:
    alignas(P) std::byte _storage[sizeof(P)];
    mem::PoolPtr _handle;
};

inline mem::PoolPtr bufferPool(size_t size, char const* name = "test") {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, name, size, mem::defaultPool(), true);
    return pool;
}

inline bool isAligned(void const* block, size_t alignment) {
    return reinterpret_cast<uintptr_t>(block) % alignment == 0;
}

} // namespace support

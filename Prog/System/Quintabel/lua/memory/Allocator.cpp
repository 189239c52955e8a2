#include "lua/memory/Allocator.h"

#include "crt/CommandLine.h"
#include "lua/memory/BufferAllocator.h"
#include "lua/memory/DebugBufferAllocator.h"
#include "mem/CreatePool.h"

namespace lua::memory {

Allocator::Allocator(char const* name, size_t size) {
    mem::createBufferPool(_pool, name, size, mem::defaultPool(), true);
}

std::unique_ptr<Allocator> createAllocator(size_t size) {
    std::unique_ptr<Allocator> allocator;
    if (crt::hasCommandLineFlag("-luamm") || crt::hasCommandLineFlag("-luamemmonitor")) {
        allocator = std::make_unique<DebugBufferAllocator>(size);
    } else {
        allocator = std::make_unique<BufferAllocator>(size);
    }
    return allocator->pool() ? std::move(allocator) : nullptr;
}

} // namespace lua::memory

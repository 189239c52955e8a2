/*
 * Manages the fixed pool behind a Lua state and the reserve held back in it. A failed request
 * frees the reserve, asks for a collection and is tried once more; renewReserve later takes the
 * reserve again.
 */
#include "lua/memory/Allocator.h"

#include "crt/CommandLine.h"
#include "lua/memory/BufferAllocator.h"
#include "lua/memory/DebugBufferAllocator.h"
#include "mem/CreatePool.h"
#include "mem/pools/BufferPool.h"

namespace lua::memory {
namespace {

constexpr size_t reservedShare = 10;

} // namespace

Allocator::Allocator(char const* name, size_t size) : _reserveSize(size / reservedShare) {
    mem::createBufferPool(_pool, name, size, mem::defaultPool(), true);
}

Allocator::~Allocator() {
    _freeReserve();
}

bool Allocator::_freeReserve() {
    bool const wasThere = _pieces != nullptr;
    while (_pieces) {
        // The link lies inside the piece, so the exchange reads it before the memory is freed.
        _pool->free(std::exchange(_pieces, _pieces->next), mem::callSite(), mem::AT_LL_MEMORY);
    }
    return wasThere;
}

bool Allocator::releaseReserve() {
    // With no pieces held, this also returns before `_state` is used, which is still null while
    // lua_newstate runs.
    if (!_freeReserve()) {
        return false;
    }
    lua_hurrygc(_state);
    return true;
}

size_t Allocator::renewReserve() {
    _freeReserve();
    size_t missing = _reserveSize;
    // For a reserve of 104857 bytes whose first request fails, two pieces of 52428 may be taken;
    // the 1 byte still missing is below minPieceSize and ends the loop.
    for (size_t size = missing; size >= minPieceSize;) {
        if (void* const piece = _pool->alloc(size, blockAlignment, mem::callSite(), mem::AT_LL_MEMORY)) {
            _pieces = ::new (piece) Piece{_pieces};
            missing -= size;
            size = std::min(size, missing);
        } else {
            size /= 2;
        }
    }
    return static_cast<mem::pools::BufferPool const&>(mem::pools::innermost(*_pool)).getFreeSize();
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

/*
 * Builds memory pools whose parts share one block: the pool, its wrappers, an optional lock and
 * the holder that cleans up. A maker first plans the parts with a Layout, then requests the block
 * from the host or carves it from the caller's buffer, and only then constructs the parts at the
 * planned offsets, with any wrappers last. A failure before construction returns an empty handle.
 * The exported functions at the end open a trace scope, call a maker and store its result in
 * `out`.
 */
#include "mem/CreatePool.h"

#include "mem/Align.h"
#include "mem/PoolOptions.h"
#include "mem/ResourcesHolders.h"
#include "mem/pools/BufferPool.h"
#include "mem/pools/DebugPool.h"
#include "mem/pools/FixedSizePool.h"
#include "mem/pools/MonitorPool.h"
#include "mem/pools/MultiFixedSizePool.h"
#include "mem/pools/TrackingPool.h"
#include "ovs/Log.h"
#include "str/CString.h"
#include "trace/Tracer.h"

#include <algorithm>
#include <new>

namespace mem {
namespace {

using namespace pools;
using detail::PoolOptions;
using detail::PoolResourcesHolder;
using thread::CriticalSection;
using BlockHolder = detail::PRH_SingleAllocationFromHostPool;
using BlockAndLockHolder = detail::PRH_SingleAllocationFromHostPool_CriticalSectionPtr;
using LockHolder = detail::PRH_CriticalSectionPtr;

/// Plans one block: each part gets an offset before the block exists.
class Layout {
public:
    // Returns where the part starts: with 10 bytes planned, add(8, 8) returns 16 and the size
    // becomes 24. An overflow sticks, because padding or adding to impossibleSize yields
    // impossibleSize again, so the makers need no check after each part; the final request simply
    // fails.
    size_t add(size_t size, size_t alignment) {
        size_t const offset = paddedSize(_size, alignment);
        _size = addSizes(offset, size);
        _alignment = std::max(_alignment, alignment);
        return offset;
    }

    template <class T>
    size_t add(bool needed = true) {
        // The 0 for an unneeded part is no real offset, so the caller must repeat the same
        // condition before using it.
        return needed ? add(sizeof(T), alignof(T)) : 0;
    }

    size_t size() const { return _size; }
    size_t alignment() const { return _alignment; }

    // A missing host counts as a failed allocation, so one null test in the maker covers both. The
    // offsets hold only for a block with this size and alignment, so no part may be added
    // afterwards.
    std::byte* allocate(PoolPtr const& host, void const* codeAddr, AllocationType type) const {
        return host ? static_cast<std::byte*>(host->allocate(_size, _alignment, codeAddr, type)) : nullptr;
    }

private:
    size_t _size = 0;
    size_t _alignment = 4;
};

// Used as a temporary, its text is gone when the statement ends, so a pool constructor that
// receives it must copy the characters rather than keep the pointer.
struct SuffixedName {
    SuffixedName(char const* name, char const* suffix) {
        str::snprintf(text, sizeof(text), "%s%s", name, suffix);
    }

    char text[Pool::maxNameLength + 1];
};

// Constructs a P at `place`, which must be an offset planned for that same type, and attaches the
// holder before the first handle exists. The holder may be null when there is nothing to clean up.
template <class P, class... Args>
PoolPtr buildPool(std::byte* place, PoolResourcesHolder* holder, Args&&... args) {
    P* const pool = new (place) P(std::forward<Args>(args)...);
    pool->setResourcesHolder(holder);
    return PoolPtr(pool);
}

/// The wrappers that the command line asks for, and their places in the block.
class Wrappers {
public:
    // Construction reserves the room, so it has to come before the block is allocated. The debug
    // wrapper is planned first because the members are initialised in the order of their
    // declaration. The name is kept as a pointer and must outlive this object.
    Wrappers(Layout& layout, char const* name, PoolOptions options)
        : _name(name),
          _options(options),
          _debugAt(layout.add<DebugPool>(options.debug)),
          _monitorAt(layout.add<MonitorPool>(options.monitor)) {}

    // Stacks the wrappers from the inside out: the debug pool hosts on the plain pool and the
    // monitor on whichever is outermost by then, so a request meets the monitor first. With
    // neither option the pool comes back unchanged.
    PoolPtr wrap(PoolPtr pool, std::byte* block, PoolResourcesHolder* holder) const {
        if (_options.debug) {
            pool = buildPool<DebugPool>(block + _debugAt, holder, pool, SuffixedName(_name, "-debug").text);
            // Has to happen before the monitor takes over `pool`, since the cast holds only while
            // the handle refers to the DebugPool just built.
            detail::applyMemBreak(_name, static_cast<DebugPool&>(*pool));
        }
        if (_options.monitor) {
            pool = buildPool<MonitorPool>(block + _monitorAt, holder, pool,
                                          SuffixedName(_name, "-monitor").text);
        }
        return pool;
    }

private:
    char const* _name;
    PoolOptions _options;
    size_t _debugAt;
    size_t _monitorAt;
};

/// Room for the debug wrapper's bookkeeping, which weighs more the smaller a pool's blocks are likely to be.
size_t enlargedForDebugging(size_t size) {
    // The first matching step applies to the whole size, not to the part above a threshold: 8000
    // bytes take 1.7 and become 13600.
    double const factor = size <= 4096     ? 2.0
                          : size <= 10240  ? 1.7
                          : size <= 51200  ? 1.5
                          : size <= 102400 ? 1.3
                                           : 1.2;
    double const enlarged = static_cast<double>(size) * factor;
    // Converting a double that size_t cannot hold is undefined, so such a result becomes
    // impossibleSize and the allocation fails later.
    return enlarged < static_cast<double>(impossibleSize) ? static_cast<size_t>(enlarged) : impossibleSize;
}

// Walks from the outermost pool down through its hosts, so a debug layer at any depth is found. An
// empty handle gives false.
bool hasDebugPool(PoolPtr const& chain) {
    for (Pool* pool = chain.get(); pool; pool = hostOf(*pool)) {
        if (DebugPool::cast(*pool)) {
            return true;
        }
    }
    return false;
}

/// The end of a log line about a pool's block.
struct HostRequest {
    size_t bytes;
    Pool const& host;
};

ovs::OSTREAM_BASE& operator<<(ovs::OSTREAM_BASE& stream, HostRequest const& request) {
    return stream << "allocates " << request.bytes << " bytes from host pool: '" << request.host.getName()
                  << "' {" << request.host.className() << "}";
}

PoolPtr makeBufferPool(char const* name, size_t size, PoolPtr const& host, bool threadSafe,
                       void const* caller) {
    // Tests the size that the caller asked for, before any enlargement, so that switching on
    // debugging does not make a too small pool succeed.
    if (size < BufferPool::minimumSize()) {
        return nullptr;
    }
    PoolOptions const options = detail::checkPoolOptions(name);
    size_t const bufferSize = options.debug ? enlargedForDebugging(size) : size;

    Layout layout;
    Wrappers const wrappers(layout, name, options);
    size_t const lockAt = layout.add<CriticalSection>(threadSafe);
    size_t const poolAt = layout.add<BufferPool>();
    // A lock living in the block needs a holder that knows about it as well; without one, the
    // plain block holder is enough. The same condition selects the constructor below.
    size_t const holderAt = threadSafe ? layout.add<BlockAndLockHolder>() : layout.add<BlockHolder>();
    size_t const bufferAt = layout.add(bufferSize, alignof(void*));
    std::byte* const block = layout.allocate(host, caller, AT_BUFFER_POOLS);
    if (!block) {
        return nullptr;
    }

    CriticalSection* const lock = threadSafe ? new (block + lockAt) CriticalSection : nullptr;
    // The holder gets the same allocation type as the request above, because a block must be freed
    // with the type it was allocated with.
    BlockHolder* const holder = lock ? new (block + holderAt)
                                           BlockAndLockHolder(lock, block, host, AT_BUFFER_POOLS)
                                     : new (block + holderAt) BlockHolder(block, host, AT_BUFFER_POOLS);
    PoolPtr const pool = buildPool<BufferPool>(block + poolAt, holder, block + bufferAt, bufferSize, lock,
                                               SuffixedName(name, "-buffer").text);
    return wrappers.wrap(pool, block, holder);
}

PoolPtr makeBufferPoolInside(char const* name, std::byte* buffer, size_t size, bool threadSafe) {
    Layout layout;
    Wrappers const wrappers(layout, name, detail::checkPoolOptions(name));
    size_t const lockAt = layout.add<CriticalSection>(threadSafe);
    size_t const poolAt = layout.add<BufferPool>();
    size_t const holderAt = layout.add<LockHolder>(threadSafe);
    std::byte* const block = alignUp(buffer, layout.alignment());
    // Counts the bytes lost to alignment as well as the parts: a buffer at 0x1003 with alignment 8
    // puts the block at 0x1008, so 5 bytes plus the layout are gone before the pool's own memory
    // starts.
    size_t const taken = static_cast<size_t>(block - buffer) + layout.size();
    // Nothing has been written yet, so a refused buffer is left untouched.
    if (!buffer || size < taken + BufferPool::minimumSize()) {
        return nullptr;
    }

    CriticalSection* const lock = threadSafe ? new (block + lockAt) CriticalSection : nullptr;
    // The memory belongs to the caller and is not returned to a host, so a holder is needed only
    // for the lock.
    LockHolder* const holder = lock ? new (block + holderAt) LockHolder(lock) : nullptr;
    PoolPtr const pool = buildPool<BufferPool>(block + poolAt, holder, buffer + taken, size - taken, lock,
                                               SuffixedName(name, "-buffer").text);
    return wrappers.wrap(pool, block, nullptr);
}

PoolPtr makeFixedSizePool(char const* name, size_t blockCount, size_t blockSize, PoolPtr const& host,
                          void const* caller) {
    PoolOptions const options = detail::checkPoolOptions(name);
    // Debug overhead is added to each block instead of scaling the whole area, so the pool still
    // offers blockCount blocks when debugging is on.
    size_t const stride =
        addSizes(FixedSizePool::roundedBlockSize(blockSize), options.debug ? DebugPool::overheadPerBlock : 0);
    size_t const areaSize = multiplySizes(blockCount, stride);
    // Must precede the log line below, which dereferences the host.
    if (!host || blockCount == 0) {
        return nullptr;
    }

    // The blocks come first, where the host's alignment is theirs for free.
    Layout layout;
    // Blocks lie at multiples of the stride, so aligning the first aligns the rest: a stride of 48
    // gives 16, and the offsets 0, 48 and 96 all keep it.
    size_t const areaAt = layout.add(areaSize, naturalAlignment(stride));
    Wrappers const wrappers(layout, name, options);
    size_t const poolAt = layout.add<FixedSizePool>();
    size_t const holderAt = layout.add<BlockHolder>();
    // Logged before the request, so that a pool whose allocation fails still leaves its size in
    // the log.
    OVS_LOG_REPORT("mem") << "create pool: fixed size pool: '" << name << "' (" << blockCount << "*" << stride
                          << "=" << areaSize << " bytes) " << HostRequest{layout.size(), *host};
    std::byte* const block = layout.allocate(host, caller, AT_FIXED_POOLS);
    if (!block) {
        return nullptr;
    }

    auto* const holder = new (block + holderAt) BlockHolder(block, host, AT_FIXED_POOLS);
    PoolPtr const pool = buildPool<FixedSizePool>(block + poolAt, holder, block + areaAt, areaSize, stride,
                                                  SuffixedName(name, "-fixed").text);
    return wrappers.wrap(pool, block, holder);
}

PoolPtr makeMultiFixedSizePool(char const* name, PoolPtr const& host,
                               std::span<SizeClassConfig const> configs, void const* caller) {
    Layout layout;
    size_t const holderAt = layout.add<BlockHolder>();
    size_t const poolAt = layout.add<MultiFixedSizePool>();
    size_t const buffersAt = layout.add(MultiFixedSizePool::bufferBytesFor(configs), alignof(void*));
    // Only the monitor option is passed on; the debug option stays off here, so the planned
    // buffers need no extra room.
    Wrappers const wrappers(layout, name, {.monitor = detail::checkPoolOptions(name).monitor});
    std::byte* const block = layout.allocate(host, caller, AT_FIXED_POOLS);
    if (!block) {
        return nullptr;
    }

    auto* const holder = new (block + holderAt) BlockHolder(block, host, AT_FIXED_POOLS);
    // The host is passed to the pool as well as to the holder: the pool sends it what its size
    // classes cannot serve, while the holder needs it for the block.
    PoolPtr const pool =
        buildPool<MultiFixedSizePool>(block + poolAt, holder, host, name, configs, block + buffersAt);
    return wrappers.wrap(pool, block, holder);
}

// The block has room for the pool object and its holder only, whatever the capacity, which goes to
// the pool's constructor along with the host.
PoolPtr makeTrackingPool(char const* name, size_t capacity, PoolPtr const& host, void const* caller) {
    Layout layout;
    size_t const poolAt = layout.add<TrackingPool>();
    size_t const holderAt = layout.add<BlockHolder>();
    std::byte* const block = layout.allocate(host, caller, AT_TRACKING_POOLS);
    if (!block) {
        return nullptr;
    }
    auto* const holder = new (block + holderAt) BlockHolder(block, host, AT_TRACKING_POOLS);
    return buildPool<TrackingPool>(block + poolAt, holder, host, capacity, name);
}

PoolPtr makePrivatePool(char const* name, PoolPtr const& host, void const* caller) {
    PoolOptions options = detail::checkPoolOptions(name);
    // Keeps the chain to one debug layer. This must come before the test below, so that a host
    // that is already debugged, with no monitor asked for, is handed back as it is.
    options.debug = options.debug && !hasDebugPool(host);
    if (!host || (!options.debug && !options.monitor)) {
        return host;
    }

    Layout layout;
    Wrappers const wrappers(layout, name, options);
    size_t const holderAt = layout.add<BlockHolder>();
    OVS_LOG_REPORT("mem") << "privatize pool: '" << name << "' " << HostRequest{layout.size(), *host};
    std::byte* const block = layout.allocate(host, caller, AT_PRIVATIZE_POOLS);
    if (!block) {
        return nullptr;
    }
    // The host itself takes the place of the inner pool, so the holder is attached to the new
    // wrappers alone and the host keeps its own.
    return wrappers.wrap(host, block, new (block + holderAt) BlockHolder(block, host, AT_PRIVATIZE_POOLS));
}

// Lets the makers look up options and format names without testing for null.
char const* orEmpty(char const* name) {
    return name ? name : "";
}

} // namespace

void createBufferPool(PoolPtr& out, char const* name, size_t size, PoolPtr const& host, bool threadSafe) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    // The return address is taken here because one call deeper it would point into this function
    // instead of the module that wants the pool.
    out = makeBufferPool(orEmpty(name), size, host, threadSafe, __builtin_return_address(0));
}

// Takes no caller address, since no host is asked for memory.
void createBufferPool(PoolPtr& out, char const* name, void* buffer, size_t size, bool threadSafe) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    // The pool that `out` holds may be the previous tenant of this very buffer.
    out.reset();
    out = makeBufferPoolInside(orEmpty(name), static_cast<std::byte*>(buffer), size, threadSafe);
}

void createFixedSizePool(PoolPtr& out, char const* name, size_t blockCount, size_t blockSize,
                         PoolPtr const& host) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    out = makeFixedSizePool(orEmpty(name), blockCount, blockSize, host, __builtin_return_address(0));
}

void createMultiFixedSizePool(PoolPtr& out, char const* name, PoolPtr const& host,
                              SizeClassConfig const* configs, size_t count) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    out = makeMultiFixedSizePool(orEmpty(name), host, {configs, count}, __builtin_return_address(0));
}

void createTrackingPool(PoolPtr& out, char const* name, size_t capacity, PoolPtr const& host) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    out = makeTrackingPool(name, capacity, host, __builtin_return_address(0));
}

void privatizePool(PoolPtr& out, char const* name, PoolPtr const& host) {
    tq::trace::Scope const scope(detail::poolTraceLevel);
    // `host` may be the same handle as `out`: it is read to the end before the assignment replaces
    // it.
    out = makePrivatePool(orEmpty(name), host, __builtin_return_address(0));
}

} // namespace mem

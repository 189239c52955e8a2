/*
 * Sets up the process-wide pool in static storage and takes it down again. Both names for it refer
 * to one handle: ovs::detail::defaultPool reads it as it stands, while mem::defaultPool() starts
 * the runtime first. termDefaultPool gives up the handle's own reference, after listing leaks when
 * it is not the only one.
 */
#include "mem/DefaultPool.h"

#include "crt/Output.h"
#include "crt/Process.h"
#include "mem/CreatePool.h"
#include "mem/PoolOptions.h"
#include "mem/pools/CrtPool.h"
#include "mem/pools/DebugPool.h"
#include "trace/Tracer.h"

#include <new>

namespace ovs::detail {
namespace {

constexpr char const* defaultPoolName = "sys-ovsdefault";

/// The handle outlives every static object, so it must not be one that is destroyed with them.
union LastingHandle {
    constexpr LastingHandle() : pool() {}
    // Left empty so that the member's destructor does not run; the reset() in termDefaultPool
    // drops the reference instead.
    ~LastingHandle() {}

    mem::PoolPtr pool;
};

constinit LastingHandle handle;
alignas(mem::pools::CrtPool) std::byte heapPoolStorage[sizeof(mem::pools::CrtPool)];

void reportLeakedHandles() {
    crt::detail::output(
        "\n---- ---- ----\nsystem default pool will not released - resources leak in program\n\n");
    // Goes from the outermost pool inwards, so a debug pool beneath another wrapper still reports.
    for (mem::Pool* pool = handle.pool.get(); pool; pool = mem::pools::hostOf(*pool)) {
        if (auto* const debugPool = mem::pools::DebugPool::cast(*pool)) {
            debugPool->reportLeaks();
        } else {
            crt::detail::output("Pool {%s} of class {%s} has no support for leaks detection\n",
                                pool->getName(), pool->className());
        }
    }
}

} // namespace

constinit mem::PoolPtr const& defaultPool = handle.pool;

void initDefaultPool() {
    tq::trace::Scope const scope(mem::detail::poolTraceLevel);
    mem::PoolPtr const heap(new (heapPoolStorage) mem::pools::CrtPool(defaultPoolName));
    mem::privatizePool(handle.pool, defaultPoolName, heap);
}

void termDefaultPool() {
    tq::trace::Scope const scope(mem::detail::poolTraceLevel);
    if (!handle.pool.isUnique()) {
        reportLeakedHandles();
    }
    // Destroys the pool only if no other handle remains.
    handle.pool.reset();
}

} // namespace ovs::detail

mem::PoolPtr const& mem::defaultPool() {
    crt::detail::ugly::ensureStarted();
    return ovs::detail::handle.pool;
}

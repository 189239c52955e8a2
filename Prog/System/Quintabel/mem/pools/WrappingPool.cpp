/*
 * Reports a wrapper's creation and end to the profiler, and follows chains of wrappers by asking
 * each pool for its wrapping side; a pool that has none ends the chain and is the innermost.
 */
#include "mem/pools/WrappingPool.h"

#include "trace/Profile.h"

namespace mem::pools {

WrappingPool::WrappingPool(PoolPtr const& host, char const* className, char const* name)
    : Pool(name), _host(host), _className(className) {
    tq::profile::onWrappingPoolCreated(getId(), 0, _host->getId(), className, getName());
}

WrappingPool::~WrappingPool() {
    tq::profile::onPoolDestroyed(getId());
}

Pool* hostOf(Pool& pool) {
    WrappingPool const* const wrapper = pool.asWrapping();
    return wrapper ? wrapper->host().get() : nullptr;
}

Pool& innermost(Pool& pool) {
    Pool* const host = hostOf(pool);
    return host ? innermost(*host) : pool;
}

} // namespace mem::pools

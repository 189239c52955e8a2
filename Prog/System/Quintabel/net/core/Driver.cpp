/*
 * Ends drivers and stacks layers on them. Destruction is first offered to DriverThread, and
 * happens at once if that declines.
 */
#include "net/core/Driver.h"

#include "net/core/detail/DriverThread.h"
#include "net/core/drivers/ReliableBoundary.h"
#include "net/core/drivers/ReliableContent.h"

namespace net::core {

void Driver::destroy() {
    if (!detail::DriverThread::deferDestruction(*this)) {
        _destroyNow();
    }
}

void Driver::_destroyNow() {
    shutDown();
    mem::destroy(_pool, this);
}

DriverPtr wrapForCapabilities(DriverPtr driver, uint32_t wanted, uint32_t linkCount,
                              mem::PoolPtr const& pool) {
    auto const lacks = [&](uint32_t capability) {
        return driver && (wanted & ~driver->capabilities() & capability) != 0;
    };
    if (lacks(kCapIntegrity)) {
        driver = drivers::createReliableContent(driver, linkCount, pool);
    }
    // Asks the new top of the stack: wanted 3 over capabilities 2 leaves 1, so this layer is
    // added. After a failed layer it is skipped.
    if (lacks(kCapBoundaries)) {
        driver = drivers::createReliableBoundary(driver, linkCount, pool);
    }
    return driver;
}

} // namespace net::core

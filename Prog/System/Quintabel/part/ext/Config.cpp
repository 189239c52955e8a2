/*
 * Picks the library's pool: the running component's own, else the configured one, else the
 * default.
 */
#include "part/ext/Config.h"

namespace part::ext {

Config::Config() : _pool(getPool()) {}

mem::PoolPtr const& Config::getPool() {
    if (Config const* const running = instance()) {
        return running->_pool;
    }
    return configuration().pool ? configuration().pool : mem::defaultPool();
}

} // namespace part::ext

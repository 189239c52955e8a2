/*
 * Defines the shared instance, which starts with a reference of its own.
 */
#include "mem/pools/NullPool.h"

namespace mem::pools {

NullPool NullPool::defaultInstance(Pinned{}, "Default instance");

} // namespace mem::pools

#pragma once

#include "mem/Pool.h"

namespace ovs::detail {

/// The handle of the default pool, "sys-ovsdefault": empty before the runtime's start-up and after its end.
/// Code that may run in a static initialiser asks mem::defaultPool() instead.
extern constinit mem::PoolPtr const& defaultPool;

/// Builds the default pool, inside the wrappers that the command line asks for. Part of the runtime's
/// start-up.
void initDefaultPool();

/// Releases the default pool, after the static destructors, and reports it when handles are still about.
void termDefaultPool();

} // namespace ovs::detail

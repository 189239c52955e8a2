#pragma once

#include "mem/Pool.h"

/// The data manager: it loads data files by name, and keeps each for as long as an `ExtPtr` refers to it. All
/// of it belongs to the main thread.
namespace datamng {

/// Creates the common pool, the default allocator map and the file table, which has room for `fileTableNodes`
/// names.
bool init(char const* rootPrefix, uint32_t fileTableNodes, uint32_t commonPoolSize);

/// Unloads every file. Loaders must be gone by now; an `ExtPtr` that is left designates no data any more.
void term();

/// For the data manager's own bookkeeping. Empty outside `init` and `term`.
mem::PoolPtr const& commonPool();

} // namespace datamng

#pragma once

#include "lang/WideText.h"
#include "mem/Pool.h"

#include <memory>

namespace cstl {

struct PooledTextDeleter {
    void operator()(utils::Utf16* text) const { pool->deallocate(text); }

    mem::PoolPtr pool;
};

/// Owns a terminated UTF-16 text in a pool.
using PooledText = std::unique_ptr<utils::Utf16[], PooledTextDeleter>;

/// An empty text with room for `capacity` units, the terminator included. Null when the pool has no room.
PooledText allocateText(mem::PoolPtr const& pool, size_t capacity);
PooledText copyText(mem::PoolPtr const& pool, utils::WideText text);

} // namespace cstl

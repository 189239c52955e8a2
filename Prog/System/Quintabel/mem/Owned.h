#pragma once

#include "mem/New.h"

#include <memory>

namespace mem {

/// Destroys objects into its pool, which it keeps alive; into the default pool when it was given none.
struct PoolDeleter {
    PoolPtr pool;

    template <class T>
    void operator()(T* object) const {
        destroy(pool ? pool : defaultPool(), object);
    }
};

/// The sole owner of an object in a pool.
template <class T>
using Owned = std::unique_ptr<T, PoolDeleter>;

/// Empty when the pool is exhausted.
template <class T, class... Args>
[[nodiscard]] Owned<T> makeOwned(PoolPtr const& pool, Args&&... args) {
    return Owned<T>(create<T>(pool, std::forward<Args>(args)...), PoolDeleter{pool});
}

} // namespace mem

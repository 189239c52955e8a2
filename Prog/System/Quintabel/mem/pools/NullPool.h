#pragma once

#include "mem/Pool.h"

namespace mem::pools {

/// A pool that is always exhausted.
class NullPool final : public Pool {
public:
    /// Any number of handles may refer to it; it is never destroyed by them.
    static NullPool defaultInstance;

    explicit NullPool(char const* name) : Pool(name) {}

    char const* className() const override { return "mem::pools::NullPool"; }
    void* alloc(size_t, size_t, void const*, unsigned) override { return nullptr; }
    void* realloc(void*, size_t, size_t, void const*, unsigned) override { return nullptr; }
    void free(void*, void const*, unsigned) override {}

private:
    struct Pinned {};

    NullPool(Pinned, char const* name) : Pool(name) { PoolPtr::addRef(this); }
};

} // namespace mem::pools

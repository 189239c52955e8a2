#pragma once

#include "mem/Pool.h"

namespace datamng {

/// A pool without memory, for an allocator map that must answer an id which it doesn't serve.
class DoNothingPool final : public mem::Pool {
public:
    static DoNothingPool defaultInstance;

    char const* className() const override { return "datamng::DoNothingPool"; }

    void* alloc(size_t, size_t, void const*, unsigned) override { return nullptr; }
    void* realloc(void*, size_t, size_t, void const*, unsigned) override { return nullptr; }
    void free(void*, void const*, unsigned) override {}

private:
    DoNothingPool();
};

} // namespace datamng

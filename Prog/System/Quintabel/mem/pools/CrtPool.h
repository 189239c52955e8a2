/*
 * Declares a pool that is built from a name alone, without a host or a buffer, and that can stand
 * wherever a Pool is expected, for instance as the host of a wrapping pool.
 */
#pragma once

#include "mem/Pool.h"

namespace mem::pools {

/// The C library's heap, with any alignment. Thread-safe.
class CrtPool final : public Pool {
public:
    explicit CrtPool(char const* name);
    ~CrtPool() override;

    char const* className() const override { return "mem::pools::CrtPool"; }
    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;
};

} // namespace mem::pools

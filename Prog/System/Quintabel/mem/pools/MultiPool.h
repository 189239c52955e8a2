#pragma once

#include "mem/Pool.h"

#include <array>

namespace mem::pools {

/// Asks up to eight pools in turn, and tags each block with the one that served it. A block is reallocated
/// only within that pool, and never to a stricter alignment. As thread-safe as those pools.
class MultiPool final : public Pool {
public:
    /// Any of them may be empty.
    using Members = std::array<PoolPtr, 8>;

    MultiPool(char const* name, Members members) : Pool(name), _members(std::move(members)) {}

    char const* className() const override { return "mem::pools::MultiPool"; }
    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

private:
    Members const _members;
};

} // namespace mem::pools

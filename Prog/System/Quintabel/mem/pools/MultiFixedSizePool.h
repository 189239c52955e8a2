#pragma once

#include "mem/SizeClassConfig.h"
#include "mem/pools/FixedSizePool.h"
#include "mem/pools/WrappingPool.h"

#include <optional>
#include <span>

namespace mem::pools {

/// Fixed-size pools by size class. A request goes to the first class that fits it, and to the host when there
/// is none or that class is exhausted. As thread-safe as its host.
class MultiFixedSizePool final : public WrappingPool {
public:
    using Config = SizeClassConfig;

    /// Further entries of a configuration are ignored.
    static constexpr size_t maxClassCount = 16;

    static size_t bufferBytesFor(std::span<Config const> configs);

    /// `buffers` has bufferBytesFor(configs) bytes and must outlive the pool.
    MultiFixedSizePool(PoolPtr const& host, char const* name, std::span<Config const> configs, void* buffers);

    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

private:
    FixedSizePool* _ownerOf(void const* block);

    size_t _classCount = 0;
    std::optional<FixedSizePool> _classes[maxClassCount];
};

} // namespace mem::pools

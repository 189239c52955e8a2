#pragma once

#include "tests/support/memory/AllocationListener.h"

#include <map>

namespace support {

/// Checks that pools balance: knows the blocks that our own code has allocated during its life and not given
/// back to the same pool. Older blocks may come and go as they like.
///
///     support::PoolBalance balance;
///     loadAndUnload(bank);
///     EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
class PoolBalance final : private AllocationListener {
public:
    /// With a pool, follows only the requests made to that one.
    explicit PoolBalance(mem::PoolPtr const& onlyPool = nullptr);
    ~PoolBalance();

    size_t liveBlocks() const;
    size_t liveBytes() const;

    /// Who allocated the live blocks.
    std::string report() const;

private:
    using Key = std::pair<mem::Pool const*, void const*>;
    using Blocks = std::map<Key, Allocation, std::less<>, HeapAllocator<std::pair<Key const, Allocation>>>;

    void onAllocated(Allocation const& allocation) override;
    void onFreeing(mem::Pool const& pool, void const* block) override;
    void onKept(mem::Pool const& pool, void const* block) override;

    Blocks _live;

    /// Remembered in case a failed reallocation brings one back.
    Blocks _freed;
};

} // namespace support

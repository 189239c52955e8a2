#pragma once

#include "tq/RingMode.h"

namespace tq::transport {

/// The mode "aa": the ring is four blocks, and a block goes to the pipe once all its bytes are committed. The
/// cheapest mode, but the latest records reach the pipe only when their block fills or the transport stops.
class BlockRingMode final : public RingMode {
public:
    explicit BlockRingMode(Pipe& pipe);
    ~BlockRingMode() override;

private:
    static constexpr uint32_t blockCount = 4;
    static constexpr uint32_t blockSize = bufferSize / blockCount;

    std::optional<uint32_t> _reserve(uint32_t size) override { return _claim(size, blockSize); }
    void _commit(uint32_t position, uint32_t size) override;
    void _deliver() override;

    std::atomic<uint32_t>& _committedAt(uint32_t position) {
        return _committedBytes[position / blockSize % blockCount];
    }

    thread::CountedCondition _wakeUp;
    alignas(cacheLineSize) std::atomic<uint32_t> _committedBytes[blockCount] = {};
};

} // namespace tq::transport

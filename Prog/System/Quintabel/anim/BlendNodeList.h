#pragma once

#include "anim/OperationQueue.h"
#include "cstl/ArrayRuntime.h"

namespace datainstance {
class PointerTranslator;
}

namespace anim {

/// The pose of a state at the moment it was left, as operations, and how much of it was showing.
struct NodeBlendRecord {
    NodeBlendRecord() : weight(0) {}
    explicit NodeBlendRecord(datacompile::Input& in);

    float weight;
    OperationQueue operations;
};

IMAGE_LAYOUT(NodeBlendRecord, 16, (weight, 0), (operations, 4));

/// The frozen poses that a state machine mixes away from, oldest first.
struct BlendNodeList {
    explicit BlendNodeList(uint32_t capacity) : records(capacity), count(0) {}
    explicit BlendNodeList(datacompile::Input& in);
    BlendNodeList(BlendNodeList const& source, datainstance::PointerTranslator& translator);

    /// The record for a pose that shows to this share over the earlier ones, for the caller to fill. A full
    /// list drops its least visible pose; when that is the new one, the result is null.
    NodeBlendRecord* push(float weight);
    void dropLeastVisible() { _erase(_leastVisible().index); }
    /// What playing them takes of a queue, apart from the blends.
    uint32_t operationBytes() const;

    /// The first `count` are in use.
    cstl::ArrayRuntime<NodeBlendRecord> records;
    uint32_t count;

private:
    struct Visibility {
        uint32_t index;
        float share;
    };

    /// The oldest of them. The list must not be empty.
    Visibility _leastVisible() const;
    /// The buffer of the pose travels to the end, to be used again.
    void _erase(uint32_t index);
};

IMAGE_LAYOUT(BlendNodeList, 12, (records, 0), (count, 8));

/// Pushes the oldest pose with each later one blended over it, or an empty pose when there is none. First it
/// drops the least visible ones until they leave half the room to what else the network plays.
void playSourceOperations(BlendNodeList& sources, OperationQueue& queue);

/// Pushes a plain blend whose weight is `share`, clamped to 0 to 1. NaN counts as 0.
void pushMix(OperationQueue& queue, float share);

} // namespace anim

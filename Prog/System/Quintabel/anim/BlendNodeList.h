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

    /// The record for a new pose, for the caller to fill. A full list drops its oldest; one without any
    /// capacity gives null.
    NodeBlendRecord* push();

    /// The first `count` are in use.
    cstl::ArrayRuntime<NodeBlendRecord> records;
    uint32_t count;
};

IMAGE_LAYOUT(BlendNodeList, 12, (records, 0), (count, 8));

/// Pushes the oldest pose with each later one blended over it, or an empty pose when there is none.
void playSourceOperations(BlendNodeList const& sources, OperationQueue& queue);

/// Pushes a plain blend whose weight is `share`, clamped to 0 to 1. NaN counts as 0.
void pushMix(OperationQueue& queue, float share);

} // namespace anim

/*
 * Keeps a bounded list of frozen poses, each laid over the older ones with its weight, and plays
 * them back into an operation queue. What a pose still contributes depends on the weights of all
 * later ones; _leastVisible works this out, and both a full list and a short queue use it to
 * choose what to drop.
 */
#include "anim/BlendNodeList.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/PointerTranslator.h"

DATACOMPILE_REGISTER(anim::BlendNodeList);
DATACOMPILE_REGISTER(anim::NodeBlendRecord);

namespace anim {
namespace {

/// NaN counts as 0.
float clampedShare(float share) {
    return share >= 0 ? std::min(share, 1.0f) : 0;
}

} // namespace

NodeBlendRecord::NodeBlendRecord(datacompile::Input& in) : operations(in) {
    in.record(this);
}

BlendNodeList::BlendNodeList(datacompile::Input& in) : records(in) {
    in.record(this);
}

BlendNodeList::BlendNodeList(BlendNodeList const& source, datainstance::PointerTranslator& translator)
    : count(0) {
    // The clone gets the full capacity, but only the records in use are copied. A failed
    // allocation or copy ends the loop and is reported through the translator.
    bool isWhole = records.reset(source.records.size());
    for (; isWhole && count < source.count; ++count) {
        records[count].weight = source.records[count].weight;
        isWhole = records[count].operations.assign(source.records[count].operations);
    }
    if (!isWhole) {
        translator.fail();
    }
}

NodeBlendRecord* BlendNodeList::push(float weight) {
    if (records.empty()) {
        return nullptr;
    }
    if (count == records.size()) {
        Visibility const least = _leastVisible();
        float const share = clampedShare(weight);
        // The new pose would cover the old one further, so the old share is scaled before
        // comparing. Against a least share of 0.3, a new 0.2 loses to 0.24, while 0.25 beats
        // 0.225.
        if (share < least.share * (1 - share)) {
            return nullptr;
        }
        _erase(least.index);
    }
    records[count].weight = weight;
    return &records[count++];
}

uint32_t BlendNodeList::operationBytes() const {
    uint32_t bytes = 0;
    for (uint32_t i = 0; i < count; ++i) {
        bytes += records[i].operations.used();
    }
    return bytes;
}

BlendNodeList::Visibility BlendNodeList::_leastVisible() const {
    Visibility least{0, 1};
    float uncovered = 1;
    for (uint32_t i = count; i-- > 0;) {
        // Goes from newest to oldest. Nothing lies under the oldest, so it takes all that is
        // uncovered, whatever its weight. Three poses, the later two at 0.5, show 0.5, 0.25 and
        // 0.25 from the newest down; the tie goes to the oldest.
        float const weight = i == 0 ? 1 : clampedShare(records[i].weight);
        if (uncovered * weight <= least.share) {
            least = {i, uncovered * weight};
        }
        uncovered *= 1 - weight;
    }
    return least;
}

void BlendNodeList::_erase(uint32_t index) {
    for (uint32_t i = index + 1; i < count; ++i) {
        records[i - 1].weight = records[i].weight;
        records[i - 1].operations.swap(records[i].operations);
    }
    --count;
}

void playSourceOperations(BlendNodeList& sources, OperationQueue& queue) {
    uint32_t const room = (queue.capacity() - queue.used()) / 2;
    // The last pose stays even when it is larger than the room.
    while (sources.count > 1 && sources.operationBytes() > room) {
        sources.dropLeastVisible();
    }
    if (sources.count == 0) {
        queue.pushEmpty();
        return;
    }
    // The first record's weight is not used, as it has nothing to blend over.
    queue.append(sources.records[0].operations);
    for (uint32_t i = 1; i < sources.count; ++i) {
        queue.append(sources.records[i].operations);
        pushMix(queue, sources.records[i].weight);
    }
}

void pushMix(OperationQueue& queue, float share) {
    queue.pushBlend(clampedShare(share), BlendMode::BLEND);
}

} // namespace anim

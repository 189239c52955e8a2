#include "anim/BlendNodeList.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/PointerTranslator.h"

DATACOMPILE_REGISTER(anim::BlendNodeList);
DATACOMPILE_REGISTER(anim::NodeBlendRecord);

namespace anim {

NodeBlendRecord::NodeBlendRecord(datacompile::Input& in) : operations(in) {
    in.record(this);
}

BlendNodeList::BlendNodeList(datacompile::Input& in) : records(in) {
    in.record(this);
}

BlendNodeList::BlendNodeList(BlendNodeList const& source, datainstance::PointerTranslator& translator)
    : count(0) {
    bool isWhole = records.reset(source.records.size());
    for (; isWhole && count < source.count; ++count) {
        records[count].weight = source.records[count].weight;
        isWhole = records[count].operations.assign(source.records[count].operations);
    }
    if (!isWhole) {
        translator.fail();
    }
}

NodeBlendRecord* BlendNodeList::push() {
    if (records.empty()) {
        return nullptr;
    }
    if (count == records.size()) {
        // The oldest buffer travels to the end, to be used again.
        for (uint32_t i = 1; i < count; ++i) {
            records[i - 1].weight = records[i].weight;
            records[i - 1].operations.swap(records[i].operations);
        }
        --count;
    }
    return &records[count++];
}

void playSourceOperations(BlendNodeList const& sources, OperationQueue& queue) {
    if (sources.count == 0) {
        queue.pushEmpty();
        return;
    }
    queue.append(sources.records[0].operations);
    for (uint32_t i = 1; i < sources.count; ++i) {
        queue.append(sources.records[i].operations);
        pushMix(queue, sources.records[i].weight);
    }
}

void pushMix(OperationQueue& queue, float share) {
    queue.pushBlend(share >= 0 ? std::min(share, 1.0f) : 0, BlendMode::BLEND);
}

} // namespace anim

#include "sound2/data/AudioNodeRandomSequenceContainer.h"

#include "datacompile/AutoRegister.h"
#include "math/RandGen.h"
#include "sound2/data/SoundProject.h"

#include <numeric>

DATACOMPILE_REGISTER(sound2::AudioNodeRandomSequenceContainer);

namespace sound2 {
namespace {

uint32_t drawIndex(uint32_t first, uint32_t last) {
    return math::RandGen::getGlobal().getUInt32InRange(first, last);
}

} // namespace

AudioNodeRandomSequenceContainer::AudioNodeRandomSequenceContainer(datacompile::Input& in)
    : AudioNode(in), playList(nullptr), position(0) {
    in.relocateArray(sequenceIds, sequenceIdCount);
    in.record(this);
}

void AudioNodeRandomSequenceContainer::_PostCreator() {
    if (randomMode) {
        playList = new cstl::ArrayRuntime<uint16_t>(childrenEnd - childrenBegin);
        std::iota(playList->begin(), playList->end(), childrenBegin);
        avoidCount = avoidRepeat ? std::min<uint32_t>(avoidCount, playList->size() - 1) : 0;
        return;
    }
    std::span const sequence(sequenceIds, sequenceIdCount);
    playList = new cstl::ArrayRuntime<uint16_t>(sequenceIdCount * (pingPong ? 2 : 1));
    std::ranges::copy(sequence, playList->begin());
    if (pingPong) {
        std::ranges::reverse_copy(sequence, playList->begin() + sequenceIdCount);
    }
}

void AudioNodeRandomSequenceContainer::_Destructor() {
    delete std::exchange(playList, nullptr);
}

// Playing only ever moves on to higher ids, which rules out cycles.
bool AudioNodeRandomSequenceContainer::fits(uint32_t nodeCount, uint32_t) const {
    return std::ranges::all_of(*playList, [&](uint16_t child) { return child > id() && child <= nodeCount; });
}

SoundInstance* AudioNodeRandomSequenceContainer::play(PlayRequest const& request) {
    AudioNode& child = SoundProject::current()->node(pickChild());
    return child.play({request.owner, request.endEventId, request.settings + child.ownDefaults(),
                       request.postsEndEvent || continuous});
}

uint16_t AudioNodeRandomSequenceContainer::pickChild() {
    return randomMode && !shuffle ? _pickAvoidingRecent() : _pickNextInList();
}

// The first `avoidCount` entries are the latest picks, newest first.
uint16_t AudioNodeRandomSequenceContainer::_pickAvoidingRecent() {
    auto& list = *playList;
    uint32_t const index = drawIndex(avoidCount, list.size() - 1);
    uint16_t const child = list[index];
    if (avoidCount > 0) {
        list[index] = list[avoidCount - 1];
        std::shift_right(list.begin(), list.begin() + avoidCount, 1);
        list[0] = child;
    }
    return child;
}

uint16_t AudioNodeRandomSequenceContainer::_pickNextInList() {
    auto& list = *playList;
    if (randomMode) {
        // The last picks of the previous round lie at the end, out of reach of this round's first picks.
        uint32_t const last = list.size() - 1;
        std::swap(list[position], list[drawIndex(position, std::min(position + last - avoidCount, last))]);
    }
    uint16_t const child = list[position];
    position = (position + 1u) % list.size();
    return child;
}

} // namespace sound2

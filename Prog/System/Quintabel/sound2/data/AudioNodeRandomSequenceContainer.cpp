/*
 * Chooses which child a container plays next, and passes the request on to it. `link` must run
 * first, as it builds `playList`, the list of node ids that playing works on. Each `play` gets an
 * index from `_pick`, and `_endTurn` then moves `position` or reorders the list, so the order of
 * the entries is itself the memory of recent picks.
 */
#include "sound2/data/AudioNodeRandomSequenceContainer.h"

#include "datacompile/AutoRegister.h"
#include "math/RandGen.h"
#include "sound2/data/SoundProject.h"

#include <ranges>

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

void AudioNodeRandomSequenceContainer::_Destructor() {
    delete std::exchange(playList, nullptr);
}

bool AudioNodeRandomSequenceContainer::link(SoundProject const& project) {
    // Frees the list of an earlier `link`, so linking again leaks nothing.
    delete std::exchange(playList, new cstl::ArrayRuntime<uint16_t>);
    return randomMode ? _listChildren(project) : _listSequence(project);
}

bool AudioNodeRandomSequenceContainer::_listChildren(SoundProject const& project) {
    auto const isChild = [this](AudioNode const* node) { return node->parent == this; };
    // Ids count from 1, so index `id()` is the node after this one. Children can't come earlier,
    // as ids run depth-first.
    std::span const below = std::span(project.nodes).subspan(id());
    playList->reset(std::ranges::count_if(below, isChild));
    uint16_t* next = playList->begin();
    for (AudioNode const* node : below | std::views::filter(isChild)) {
        *next++ = node->id();
    }
    // Leaves at least one child to draw: with 3 children, an `avoidCount` of 5 becomes 2. The test
    // for an empty list keeps `size() - 1` from wrapping.
    avoidCount = avoidRepeat && !playList->empty() ? std::min<uint32_t>(avoidCount, playList->size() - 1) : 0;
    return !playList->empty();
}

bool AudioNodeRandomSequenceContainer::_listSequence(SoundProject const& project) {
    std::span const sequence(sequenceIds, sequenceIdCount);
    // Ids 5, 6, 7 become 5, 6, 7, 7, 6, 5 with `pingPong`, so both end children play twice in a
    // row.
    playList->reset(sequenceIdCount * (pingPong ? 2 : 1));
    std::ranges::copy(sequence, playList->begin());
    if (pingPong) {
        std::ranges::reverse_copy(sequence, playList->begin() + sequenceIdCount);
    }
    // Playing only ever moves on to higher ids, which rules out cycles.
    return !sequence.empty() && std::ranges::all_of(sequence, [&](uint16_t child) {
        return child > id() && child <= project.nodes.size();
    });
}

PlayResult AudioNodeRandomSequenceContainer::play(PlayRequest& request) {
    uint32_t const index = _pick();
    AudioNode& child = SoundProject::current()->node((*playList)[index]);
    request.offsets = request.offsets + child.ownDefaults();
    request.isContinuous = request.isContinuous || continuous;
    PlayResult const result = child.play(request);
    // A refused play or a lack of voices keeps the turn, so a sequence tries the same child again.
    // An unplayable child ends it, or a sequence would never get past that child.
    if (result == PlayResult::Started || result == PlayResult::Unplayable) {
        _endTurn(index);
    }
    return result;
}

uint32_t AudioNodeRandomSequenceContainer::_pick() {
    uint32_t const last = playList->size() - 1;
    if (!randomMode) {
        return position;
    }
    // With 5 entries and `avoidCount` 2, a shuffle draws from 0 to 2 at position 0, from 1 to 3 at
    // position 1 and from 2 to 4 at position 2. Without shuffle it draws from 2 to 4 each time.
    if (!shuffle) {
        return drawIndex(avoidCount, last);
    }
    // The last picks of the previous round lie at the end, out of reach of this round's first picks.
    std::swap((*playList)[position],
              (*playList)[drawIndex(position, std::min(position + last - avoidCount, last))]);
    return position;
}

void AudioNodeRandomSequenceContainer::_endTurn(uint32_t index) {
    auto& list = *playList;
    if (!randomMode || shuffle) {
        position = (index + 1) % list.size();
    } else if (avoidCount > 0) {
        // The first `avoidCount` entries are the latest picks, newest first.
        std::swap(list[index], list[avoidCount - 1]);
        // With `avoidCount` 2, picking D from A B C D swaps it with B, giving A D C B, and the
        // rotation makes that D A C B: B may be drawn again.
        std::rotate(list.begin(), list.begin() + avoidCount - 1, list.begin() + avoidCount);
    }
}

} // namespace sound2

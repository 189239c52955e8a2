#pragma once

#include "sound2/data/AudioNode.h"

namespace sound2 {

/// Plays one of its children each time: the next of a sequence, or one at random.
struct AudioNodeRandomSequenceContainer final : AudioNode {
    explicit AudioNodeRandomSequenceContainer(datacompile::Input& in);

    void _Destructor();

    PlayResult play(PlayRequest& request) override;
    char const* typeName() const override { return "AudioNodeRandomSequenceContainer"; }
    bool link(SoundProject const& project) override;

    uint16_t unused0;
    uint16_t randomMode;
    uint16_t shuffle;     ///< every child plays once before any repeats
    uint16_t avoidRepeat; ///< none of the last `avoidCount` children is picked
    uint16_t avoidCount;
    uint16_t pingPong; ///< the sequence runs backwards after its end
    uint16_t unused1;
    uint16_t continuous; ///< the end of a child starts the next
    uint32_t unused2[2];
    uint16_t* sequenceIds;
    uint32_t sequenceIdCount;
    cstl::ArrayRuntime<uint16_t>* playList; ///< made by `link`, and owned
    uint16_t position;
    uint16_t unused3;

private:
    bool _listChildren(SoundProject const& project);
    bool _listSequence(SoundProject const& project);

    /// An index into the list. It is picked again until its turn is over.
    uint32_t _pick();
    void _endTurn(uint32_t index);
};

IMAGE_LAYOUT(AudioNodeRandomSequenceContainer, 80, (randomMode, 42), (continuous, 54), (sequenceIds, 64),
             (position, 76));

} // namespace sound2

#pragma once

#include "sound2/data/AudioNode.h"

namespace sound2 {

/// Plays one of its children each time: the next of a sequence, or one at random.
struct AudioNodeRandomSequenceContainer final : AudioNode {
    explicit AudioNodeRandomSequenceContainer(datacompile::Input& in);

    bool _Validator() const { return randomMode ? childrenEnd > childrenBegin : sequenceIdCount > 0; }
    void _PostCreator();
    void _Destructor();

    SoundInstance* play(PlayRequest const& request) override;
    char const* typeName() const override { return "AudioNodeRandomSequenceContainer"; }
    bool fits(uint32_t nodeCount, uint32_t soundCount) const override;

    /// Gives a node id.
    uint16_t pickChild();

    uint16_t unused0;
    uint16_t randomMode;
    uint16_t shuffle;     ///< every child plays once before any repeats
    uint16_t avoidRepeat; ///< none of the last `avoidCount` children is picked
    uint16_t avoidCount;
    uint16_t pingPong; ///< the sequence runs backwards after its end
    uint16_t unused1;
    uint16_t continuous; ///< the end of a child posts the event again
    uint32_t unused2[2];
    uint16_t* sequenceIds;
    uint32_t sequenceIdCount;
    cstl::ArrayRuntime<uint16_t>* playList; ///< made at load, and owned
    uint16_t position;
    uint16_t unused3;

private:
    uint16_t _pickAvoidingRecent();
    uint16_t _pickNextInList();
};

IMAGE_LAYOUT(AudioNodeRandomSequenceContainer, 80, (randomMode, 42), (continuous, 54), (sequenceIds, 64),
             (position, 76));

} // namespace sound2

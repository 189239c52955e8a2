/*
 * Pauses and resumes voices in nested groups, and passes stops, mutes and fades on to them all.
 * The newest voice's group number and pause depth decide where a new voice goes and what a pause
 * reaches. Voices of one group share the same depth.
 */
#include "sound2/objects/SoundGroups.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/data/AudioNode.h"

namespace sound2 {

SoundGroups::~SoundGroups() {
    for (SoundInstance& voice : _voices) {
        voice.requestStop({});
    }
}

void SoundGroups::addInstance(SoundInstance& voice) {
    SoundInstance const* const newest = _voices.last();
    // If the newest voice is paused in group 0, the new one opens group 1; otherwise it joins
    // group 0.
    voice._group = newest ? newest->_group + (newest->_pauseDepth != 0) : 0;
    voice._pauseDepth = 0;
    _voices.push_back(voice);
}

void SoundGroups::pauseInstances(uint32_t durationMs) {
    for (SoundInstance& voice : _voices) {
        // The group test comes first, so older groups keep their depth. Only the step from 0 to 1
        // asks the voice to pause.
        if (voice._group == _voices.last()->_group && voice._pauseDepth++ == 0) {
            voice.requestPause({durationMs});
        }
    }
}

void SoundGroups::resumeInstances(uint32_t durationMs, bool allLevels) {
    SoundInstance const* newestPaused = _voices.last();
    while (newestPaused && newestPaused->_pauseDepth == 0) {
        newestPaused = _voices.previous(*newestPaused);
    }
    if (!newestPaused) {
        return;
    }

    // With group 0 paused and group 1 playing, this lifts group 0, whose voices then take number
    // 1. A group at depth 2 only drops to 1 and stays paused.
    uint32_t const liftedGroup = newestPaused->_group;
    uint32_t const newestGroup = _voices.last()->_group;
    for (SoundInstance& voice : _voices) {
        if (voice._pauseDepth == 0 || (!allLevels && voice._group != liftedGroup)) {
            continue;
        }
        voice._pauseDepth = allLevels ? 0 : voice._pauseDepth - 1;
        if (voice._pauseDepth == 0) {
            voice._group = newestGroup;
            voice.requestResume({durationMs});
        }
    }
}

void SoundGroups::stopInstances(AudioNode const& node, Fade const& fade) {
    for (SoundInstance& voice : _voices) {
        SoundInstanceParams const& params = voice.params();
        if (params.node->id() >= node.id() && params.node->id() < node.childrenEnd) {
            voice.requestStop(fade);
        } else {
            OVS_LOG_WARNING(graphChannel)
                << "Try to stop sound belonging to another modified node! " << node.id() << " "
                << params.node->id() << " " << params.endEventId << " " << params.name;
        }
    }
}

void SoundGroups::muteInstances(Fade const& fade) {
    for (SoundInstance& voice : _voices) {
        voice.requestMute(fade);
    }
}

void SoundGroups::unmuteInstances(Fade const& fade) {
    for (SoundInstance& voice : _voices) {
        voice.requestUnmute(fade);
    }
}

void SoundGroups::fadeInstancesBy(Property property, float delta, Fade const& fade) {
    for (SoundInstance& voice : _voices) {
        voice.fadeProperty(property, delta, /*absolute=*/false, fade);
    }
}

void SoundGroups::advance(uint32_t now, bool evenIfPaused) {
    for (SoundInstance& voice : _voices) {
        // The depth rises with the request, so a voice just asked to pause is already skipped
        // here.
        if (voice._pauseDepth == 0 || evenIfPaused) {
            voice.advance(now);
        }
    }
}

} // namespace sound2

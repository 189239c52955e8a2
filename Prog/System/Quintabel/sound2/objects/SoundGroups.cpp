#include "sound2/objects/SoundGroups.h"

namespace sound2 {

SoundGroups::~SoundGroups() {
    for (SoundInstance& voice : _voices) {
        voice.requestStop({});
    }
}

void SoundGroups::addInstance(SoundInstance& voice) {
    SoundInstance const* const newest = _voices.last();
    voice._group = newest ? newest->_group + (newest->_pauseDepth != 0) : 0;
    voice._pauseDepth = 0;
    _voices.push_back(voice);
}

void SoundGroups::pauseInstances(uint32_t durationMs) {
    for (SoundInstance& voice : _voices) {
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

void SoundGroups::advance(uint32_t now, bool evenIfPaused) {
    SoundInstance const* const newest = _voices.last();
    if (!newest || (newest->_pauseDepth != 0 && !evenIfPaused)) {
        return;
    }
    uint32_t const newestGroup = newest->_group;
    for (SoundInstance& voice : _voices) {
        if (voice._group == newestGroup) {
            voice.advance(now);
        }
    }
}

} // namespace sound2

#pragma once

#include "cstl/VectorFixArray.h"
#include "sound2/core/PlatformDevice.h"

#include <AL/al.h>

namespace sound2 {

inline constexpr ALuint invalidSource = 0xFFFFFFFF;

/// The device's OpenAL sources: one for each voice, or as many as the system grants.
class SourceProvider {
public:
    void init();
    void term();

    /// `invalidSource`, with a warning in the log, when all are taken.
    ALuint acquireSource();
    void releaseSource(ALuint source) { _freeSources.push_back(source); }

private:
    cstl::VectorFixArray<ALuint, kMaxVoices> _sources;
    cstl::VectorFixArray<ALuint, kMaxVoices> _freeSources;
};

} // namespace sound2

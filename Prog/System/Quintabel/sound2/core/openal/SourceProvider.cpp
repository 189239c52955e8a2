/*
 * Creates up to `kMaxVoices` OpenAL sources once and lends them out from a free list that works as
 * a stack.
 */
#include "sound2/core/openal/SourceProvider.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/core/openal/CheckALError.h"

namespace sound2 {

void SourceProvider::init() {
    // Drops an error left by earlier calls, which the check in the loop would take for a failed
    // `alGenSources`.
    alGetError();
    while (!_sources.full()) {
        ALuint source;
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) {
            OVS_LOG_WARNING(openAlChannel)
                << "created only " << _sources.size() << " sources instead of " << kMaxVoices;
            break;
        }
        _sources.push_back(source);
    }
    // Reversed because `acquireSource` takes from the back: the source created first goes out
    // first.
    std::reverse_copy(_sources.begin(), _sources.end(), std::back_inserter(_freeSources));
}

void SourceProvider::term() {
    // Deletes from `_sources`, so sources still lent out go too.
    alDeleteSources(static_cast<ALsizei>(_sources.size()), _sources.begin());
    checkALError();
    _sources.clear();
    _freeSources.clear();
}

ALuint SourceProvider::acquireSource() {
    if (_freeSources.empty()) {
        OVS_LOG_WARNING(openAlChannel) << "no more sources in pool";
        return invalidSource;
    }
    ALuint const source = _freeSources.back();
    _freeSources.pop_back();
    return source;
}

} // namespace sound2

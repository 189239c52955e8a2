/*
 * Installs a project's sound headers as the current ones and preloads their sounds, and undoes
 * both in reverse order.
 */
#include "sound2/data/SoundData.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(sound2::SoundData);
DATACOMPILE_REGISTER(sound2::SoundDataWAV);
DATACOMPILE_REGISTER(sound2::SoundDataOgg);
DATACOMPILE_REGISTER(sound2::SoundDataAtrac);
DATACOMPILE_REGISTER(sound2::SoundHeaders);

namespace sound2 {

// The other methods call through each pointer without a check, so a single null makes the headers
// invalid.
bool SoundHeaders::_Validator() const {
    return std::ranges::all_of(sounds, [](SoundData const* sound) { return sound != nullptr; });
}

void SoundHeaders::install() {
    s_headers = sounds;
    for (SoundData* sound : sounds) {
        sound->preload();
    }
}

void SoundHeaders::uninstall() {
    for (SoundData* sound : sounds) {
        sound->unpreload();
    }
    s_headers = {};
}

uint64_t SoundHeaders::chunksFileSizeNeeded() const {
    uint64_t size = 0;
    for (SoundData const* sound : sounds) {
        // The largest need, not the sum: 100 and 300 give 300.
        size = std::max(size, sound->fileSizeNeeded());
    }
    return size;
}

} // namespace sound2

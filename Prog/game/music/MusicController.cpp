/*
 * Forwards sound events and parameters by name to the sound engine. Every call that touches the
 * engine first passes `canActOn`. Events and the object's own parameters also need the sound
 * object, while the global ones reach the engine's game parameters without it.
 */
#include "game/music/MusicController.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/SoundEngine.h"
#include "sound2/data/GameParameter.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace gm {
namespace {

constexpr size_t eventNameCapacity = 256;

bool canActOn(char const* name) {
    return name && sound2::SoundEngine::initialized();
}

} // namespace

void MusicController::fireEvent(char const* name) {
    if (!canActOn(name) || !_sound) {
        return;
    }
    // The count takes in the terminator, so a name of 255 characters just fits, and one of 256 is
    // logged and dropped.
    size_t const size = std::strlen(name) + 1;
    if (size > eventNameCapacity) {
        OVS_LOG_ERROR(sound2::engineChannel) << "Can not find sound event: " << name;
        return;
    }
    char lowered[eventNameCapacity];
    // The range includes the terminator, so `lowered` needs none added.
    std::transform(name, name + size, lowered, str::toLower);
    _sound->postEventByName(lowered);
}

void MusicController::setParameter(char const* name, float value) {
    if (canActOn(name) && _sound) {
        _sound->setParameter(name, value);
    }
}

void MusicController::setGlobalParameter(char const* name, float value) {
    if (canActOn(name)) {
        sound2::setGameParameter(name, value);
    }
}

float MusicController::getGlobalParameter(char const* name) const {
    if (!canActOn(name)) {
        return 0;
    }
    if (sound2::GameParameter const* const parameter = sound2::findGameParameter(name)) {
        return parameter->value;
    }
    OVS_LOG_ERROR("MusicController::getGlobalParameter") << "Parameter '" << name << "' was not found!";
    return 0;
}

} // namespace gm

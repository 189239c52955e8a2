#include "game/ap/sound/Sound.h"

#include "game/music/MusicController.h"
#include "ovs/Log.h"
#include "str/CString.h"

namespace ap::sound {
namespace {

constexpr size_t eventNameBytes = 256;

void fire(char const* prefix, cstl::StringDC<char> const& name, char const* complaint) {
    if (!name.data()) {
        return;
    }
    char event[eventNameBytes];
    if (str::snprintf(event, sizeof event, "%s%s", prefix, name.data()) == -1) {
        OVS_LOG_ERROR("ap::sound") << complaint << name.data();
    } else if (gm::MusicController* const controller = gm::MusicController::get()) {
        controller->fireEvent(event);
    }
}

void play(cstl::StringDC<char> const& name) {
    fire("Play_", name, "Incorrect sound name for play ");
}

void stop(cstl::StringDC<char> const& name) {
    fire("Stop_", name, "Incorrect sound name for stop ");
}

} // namespace

Sound::~Sound() {
    if (_isLooping) {
        stop(_loopSound);
    }
}

void Sound::pointActivate() {
    play(_activateSound);
    play(_loopSound);
    _isLooping = true;
}

void Sound::pointDeactivate() {
    _stopLoop();
    play(_deactivateSound);
}

void Sound::pointThrow() {
    _stopLoop();
    play(_throwSound);
}

void Sound::pointHit() {
    play(_hitSound);
}

void Sound::_stopLoop() {
    stop(_loopSound);
    _isLooping = false;
}

} // namespace ap::sound

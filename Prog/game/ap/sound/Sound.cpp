/*
 * Turns the stages of a point's life into named music events. The sounds whose loop is running are
 * kept in the shared list `_looping`, which decides when a loop starts and ends: `continueLoop`
 * looks for the name before it adds itself, and `_stopLoop` removes itself before it looks. In the
 * other order a sound would find itself, and the loop would neither start nor stop.
 */
#include "game/ap/sound/Sound.h"

#include "game/ap/ActionPoint.h"
#include "game/music/MusicController.h"
#include "ovs/Log.h"
#include "str/CString.h"

namespace ap::sound {
namespace {

constexpr size_t eventNameBytes = 256;

// A null name is skipped silently. A failed format is logged and fires nothing, and without a
// music controller the event is dropped.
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
    // A component that replaces this one has its place already.
    ISound* const successor = _soundingPoint ? _soundingPoint->getSound() : nullptr;
    // The successor joins the list before this one leaves it. If both have the same loop, it
    // therefore plays on without a stop and a restart.
    if (successor && successor != this && _looping.contains(*this)) {
        successor->continueLoop();
    }
    _stopLoop();
}

void Sound::attach(ActionPoint* point) {
    SoundDummy::attach(point);
    _soundingPoint = point;
}

void Sound::pointActivate() {
    play(_activateSound);
    continueLoop();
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

void Sound::continueLoop() {
    if (!_isLoopHeard()) {
        play(_loopSound);
    }
    _looping.push_back(*this);
}

void Sound::_stopLoop() {
    // A point that is deactivated after its throw gets here twice, and the second call must not
    // stop a loop again.
    if (!_looping.contains(*this)) {
        return;
    }
    _looping.erase(*this);
    if (!_isLoopHeard()) {
        stop(_loopSound);
    }
}

bool Sound::_isLoopHeard() const {
    for (Sound const& sound : _looping) {
        // Case is ignored, so "Star" and "star" count as one loop.
        if (str::equalsI(sound._loopSound.c_str(), _loopSound.c_str())) {
            return true;
        }
    }
    return false;
}

} // namespace ap::sound

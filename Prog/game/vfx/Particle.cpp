/*
 * Runs a group of particle systems as one effect under a common root node. Each timer tick checks
 * whether all systems have stopped; if so, the script's callback is called, and a forgotten effect
 * then frees itself. The closing of the Lua state drops the callback but leaves the effect
 * running.
 */
#include "game/vfx/Particle.h"

#include "game/gm/FrameEvents.h"
#include "lua/system/System.h"
#include "luax/Native.h"
#include "ovs/Log.h"
#include "part/AnimDirectionalParams.h"

namespace vfx {

Particle* Particle::create(char const* prefix) {
    part::ext::Manager* const library = part::ext::Manager::instance();
    // The library is missing outside its start and stop, and that case ends in the same error as
    // an unknown prefix.
    auto systems = library ? library->createEmittersByPrefix(prefix) : nullptr;
    if (!systems || systems->empty()) {
        OVS_LOG_ERROR("vfx::Particle") << "Failed to find emitters with prefix " << prefix;
        return nullptr;
    }
    return new Particle(std::move(systems));
}

Particle::Particle(std::unique_ptr<part::ext::Manager::SystemList> systems)
    : _systemList(std::move(systems)) {
    for (part::ParticleSystem* const system : *_systemList) {
        system->parentNode = &_root;
    }
    TimerEvent::instance()->connect(this, &Particle::update);
    lua::system::stateClosingEvent().connect(this, &Particle::_dropCallback);
}

Particle::~Particle() {
    // The connection exists only for a forgotten effect, and the event may have gone before it.
    if (_isForgotten && TermEvent::instance()) {
        TermEvent::instance()->disconnect(this, &Particle::_onTermination);
    }
    lua::system::stateClosingEvent().disconnect(this, &Particle::_dropCallback);
    TimerEvent::instance()->disconnect(this, &Particle::update);
    for (part::ParticleSystem*& system : *_systemList) {
        // The root is a member and dies with this object, so no system may keep pointing to it.
        system->parentNode = nullptr;
        part::ext::Manager::instance()->destroyEmitter(system);
    }
    _root.detach();
}

void Particle::play(luax::Object const* callback) {
    // Without a new callback the earlier one stays in force.
    if (callback) {
        _callback = luax::Function(*callback);
    }
    for (part::ParticleSystem* const system : *_systemList) {
        system->start();
    }
}

void Particle::stop() {
    for (part::ParticleSystem* const system : *_systemList) {
        system->startStopping();
    }
}

bool Particle::isStopped() const {
    return std::ranges::all_of(std::as_const(*_systemList), &part::ParticleSystem::isStopped);
}

void Particle::playAndForget(luax::Object const* callback) {
    play(callback);
    _forget();
}

void Particle::stopAndForget() {
    stop();
    _forget();
}

float Particle::getMaxParticleSize() const {
    float largest = 0;
    for (part::ParticleSystem const* const system : *_systemList) {
        part::AnimDirectionalParams const& params = system->getParams();
        // With a width of 2, a height of 3 and a largest scale of 1.5, the system counts as 4.5.
        largest = std::max(largest, std::max(params.width, params.height) * params.scaleMax);
    }
    return largest;
}

void Particle::update(float) {
    // The flag is read first so that it is cleared on the first tick, even when the systems are
    // still running.
    if (std::exchange(_waitsForNextTick, false) || !isStopped()) {
        return;
    }
    // The callback may destroy this effect. The scope puts the deletion off until it ends, so the
    // members used below stay valid.
    UseScope const inUse(*this);
    if (_callback) {
        // Effects made during the call copy this flag into `_waitsForNextTick`.
        _isCallingBack = true;
        _callback.call(luax::fromNative(this));
        _isCallingBack = false;
    }
    if (_isForgotten) {
        destroy();
    }
}

// Swapping the flag makes a second call harmless: the effect connects to the event once at most.
void Particle::_forget() {
    // The event is gone while the game stops, when action points still forget their effects.
    if (!std::exchange(_isForgotten, true) && TermEvent::instance()) {
        TermEvent::instance()->connect(this, &Particle::_onTermination);
    }
}

} // namespace vfx

#pragma once

#include "game/vfx/Effect.h"
#include "gfx/SceneNode.h"
#include "luax/Function.h"
#include "part/ext/Manager.h"

namespace vfx {

/// A particle effect: a system for every emitter whose name starts with a prefix, all on one root node. It
/// runs from its creation, and lives until `destroy` unless it is told to forget.
///
/// The emitter library and `TimerEvent` must outlive it; see `Effect::destroyRemaining`.
class Particle final : public Effect, public cstl::HandleTarget<Particle> {
public:
    /// Null, with an error logged, when there is no such emitter.
    static Particle* create(char const* prefix);

    /// Restarts every system. A callback replaces the one before; it is called with the effect on every tick
    /// on which that is stopped, and may destroy it.
    void play(luax::Object const* callback = nullptr);
    /// Ends the emission, and lets the particles live out their time.
    void stop();
    bool isStopped() const;

    /// The same, after which the effect frees itself on the first tick on which it is stopped, or when the
    /// game ends.
    void playAndForget(luax::Object const* callback = nullptr);
    void stopAndForget();

    /// For the owner to place, or attach, and to update the world matrix of. The effect detaches it at its
    /// end.
    gfx::SceneNode& getRoot() { return _root; }

    /// The longest side that a particle can start with, in world units.
    float getMaxParticleSize() const;

    void update(float dt);

private:
    explicit Particle(std::unique_ptr<part::ext::Manager::SystemList> systems);
    ~Particle() override;

    void _forget();
    void _onTermination(int) { destroy(); }
    void _dropCallback() { _callback.reset(); }

    std::unique_ptr<part::ext::Manager::SystemList> _systemList;
    gfx::SceneNode _root;
    bool _isForgotten = false;
    luax::Function _callback;
    static inline bool _isCallingBack = false;
    /// This tick still comes to an effect that a callback has made. One that is stopped must wait for the
    /// next, or a callback that replaces it would be called for ever.
    bool _waitsForNextTick = _isCallingBack;
};

} // namespace vfx

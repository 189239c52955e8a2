#pragma once

#include "cam/Camera.h"
#include "cstl/Singleton.h"
#include "cstl/VectorFixArray.h"
#include "game/cam/ShakingEffect.h"
#include "thread/CriticalSection.h"

#include <memory>
#include <optional>

namespace gfx::camera {
class SceneCamera;
}

namespace cam {

/// A developer's camera, which takes the game camera over while it is active.
class IFreeCamera {
public:
    virtual bool isActive() const = 0;
    virtual void update(float dt, Camera& camera) = 0;

protected:
    ~IFreeCamera() = default;
};

/// The camera that the game is drawn with, and its shaking. UI thread, except for `snapshot`.
class GameCamera : public cstl::Singleton<GameCamera> {
public:
    static constexpr uint32_t maxShakers = 32;

    /// Set by the free camera for as long as it exists.
    static inline IFreeCamera* freeCamera = nullptr;

    /// As after `set(nullptr)`, with the viewport's aspect.
    GameCamera();

    Camera* getCamera() { return &_camera; }

    /// The camera as the last `update` left it, for a thread that draws while the UI thread goes on.
    Camera snapshot() const;

    /// Takes the place and the projection that a scene camera has now. Null puts the camera at (0, 0, -10),
    /// looking at the origin.
    void set(gfx::camera::SceneCamera const* sceneCamera);

    /// Both are about the place without the shaking.
    math::Vector3 getPos() const { return _rest ? _rest->translation() : _camera.getPosition(); }
    void setPos(math::Vector3 const& position);

    /// The effect is destroyed when it ends or is stopped. Null, with an error logged, when too many are
    /// running.
    ShakingEffect* startShaker(ShakingEffectParams const& params);
    /// Ignores what isn't one of the running effects.
    void stopShaker(ShakingEffect const* effect);
    void stopAllShake();

    void update(float dt);

private:
    void _shake(float dt);
    void _returnToRest();

    Camera _camera;
    /// Where the camera would be without its shaking; empty while it is there.
    std::optional<math::Matrix43> _rest;
    cstl::VectorFixArray<std::unique_ptr<ShakingEffect>, maxShakers> _shakers;

    mutable thread::CriticalSection _snapshotLock;
    Camera _snapshot;
};

} // namespace cam

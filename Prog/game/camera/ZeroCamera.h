#pragma once

#include "game/cam/GameCamera.h"
#include "game/camera/TouchControl.h"
#include "game/inp/EventGroup.h"
#include "gmp/Handlers.h"

#include <array>

namespace camera {

/// The free camera, which a developer flies through a world that stands still. The game doesn't create it;
/// once `createInstance` has been called, the frame drives it. It must not outlive the input manager. UI
/// thread only.
class ZeroCamera final : public cstl::Singleton<ZeroCamera>,
                         public gmp::HDL_WND_MESSAGE,
                         public cam::IFreeCamera {
public:
    /// The codes of its keys on the keyboard-type devices.
    enum Key : int {
        KeyToggle = 39,
        KeyForward,
        KeyBackward,
        KeyTurnLeft,
        KeyTurnRight,
        KeyStrafeLeft,
        KeyStrafeRight,
        KeyRise,
        KeySink,
        KeyLookUp,
        KeyLookDown,
        KeyFast,
        KeyEnd,
    };

    /// Takes its speed, in units a second, from the integer setting "ZeroSpeed".
    ZeroCamera();
    ~ZeroCamera() override;

    bool isActive() const override { return _isActive; }

    /// Watches the toggle key, and moves `game` while it is active.
    void update(float dt, cam::Camera& game) override;

    /// Pitches the camera about its right axis and then turns it about the world's vertical, in radians. It
    /// stops five degrees short of looking straight up or down.
    static void applyRotation(cam::Camera& camera, float yaw, float pitch);

private:
    void createInputEvents();
    bool _isHeld(Key key) const;
    /// 1, -1 or 0; `winner` counts when both are held.
    float _either(Key winner, Key loser) const;
    Motion _readKeys(float dt, cam::Camera const& view, float speed) const;

    float _speed;
    bool _isActive = false;
    inp::EVENT_GROUP _events;
    /// The group's.
    std::array<inp::EVENT*, KeyEnd - KeyToggle> _keys{};
    inp::EVENT* _toggle = nullptr;
    TouchControl _touch;
};

} // namespace camera

#pragma once

#include "cstl/StringDC.h"
#include "cstl/WeakHandle.h"
#include "game/ap/sound/SoundDummy.h"

namespace ap::sound {

/// Fires the events "Play_<name>" and "Stop_<name>" on the main music controller. Points with the same loop
/// share it: the first starts it, and the last ends it.
class Sound final : public SoundDummy, public cstl::SafeExclusiveBDList<Sound>::Item {
public:
    /// Any name may be null. The loop sounds from the activation until the point is thrown, deactivated or
    /// destroyed.
    Sound(char const* activate, char const* deactivate, char const* loop, char const* thrown, char const* hit)
        : _activateSound(activate),
          _deactivateSound(deactivate),
          _loopSound(loop),
          _throwSound(thrown),
          _hitSound(hit) {}

    ~Sound() override;

    void attach(ActionPoint* point) override;
    void pointActivate() override;
    void pointDeactivate() override;
    void pointThrow() override;
    void pointHit() override;
    void continueLoop() override;

private:
    void _stopLoop();
    bool _isLoopHeard() const;

    static inline cstl::SafeExclusiveBDList<Sound> _looping;

    cstl::StringDC<char> _activateSound;
    cstl::StringDC<char> _deactivateSound;
    cstl::StringDC<char> _loopSound;
    cstl::StringDC<char> _throwSound;
    cstl::StringDC<char> _hitSound;

    /// Outlasts `retire`, so that the loop can be handed on.
    cstl::WeakPtr<ActionPoint> _soundingPoint;
};

} // namespace ap::sound

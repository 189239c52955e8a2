#pragma once

#include "game/ap/touch/ITouch.h"

namespace ap::touch {

/// Catches nothing itself: it only follows a finger that it has taken over.
class TouchBase : public ITouch {
public:
    TouchBase() = default;
    /// Takes over the finger of another component.
    explicit TouchBase(ITouch const& other);

    ComponentCode getCode() const override { return PTT_DUMMY; }
    bool canHit() const override { return false; }
    void touchTest(TouchRecord const& touch) override;

    inp::Finger getFinger() const final { return _finger; }
    math::Vector2 getPrevTouch() const final { return _prevTouch; }
    math::Vector2 getCurTouch() const final { return _curTouch; }
    bool isTouchUp() const final { return _touchUp; }
    int32_t getLastUpdateCount() const final { return _updateCount; }

protected:
    /// Makes this the finger that is followed, and takes in its state.
    void _catch(TouchRecord const& touch);

private:
    math::Vector2 _prevTouch = math::v2Zero;
    math::Vector2 _curTouch = math::v2Zero;
    bool _touchUp = false;
    int32_t _updateCount = 0;
    inp::Finger _finger = inp::noFinger;
};

} // namespace ap::touch

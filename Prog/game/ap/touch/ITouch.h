#pragma once

#include "game/ap/IComponent.h"
#include "game/inp/TouchDevice.h"

namespace ap {

using TouchRecord = inp::TouchDevice::TouchRecord;

/// Decides whether a finger touches a point, and keeps up with the finger that it has caught last. Positions
/// are in UCS.
class ITouch : public ComponentOfKind<ComponentKind::Touch> {
public:
    /// Whether it catches fingers, rather than only following one.
    virtual bool canHit() const = 0;
    /// May call scripts, which may replace the component.
    virtual void touchTest(TouchRecord const& touch) = 0;

    /// The finger that it has caught last, or `noFinger`.
    virtual inp::Finger getFinger() const = 0;
    virtual math::Vector2 getPrevTouch() const = 0;
    virtual math::Vector2 getCurTouch() const = 0;
    virtual bool isTouchUp() const = 0;
    /// Grows whenever there is news of the finger.
    virtual int32_t getLastUpdateCount() const = 0;

    math::Vector2 getStep() const { return getCurTouch() - getPrevTouch(); }
};

} // namespace ap

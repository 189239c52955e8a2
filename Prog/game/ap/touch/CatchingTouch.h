#pragma once

#include "cstl/StringDC.h"
#include "game/ap/touch/TouchBase.h"

namespace ap::touch {

/// Base of the components that catch fingers. In every frame in which a finger hits, they raise their event
/// with the touch's id. A finger that lifts catches no point that is new to it, or else the tap on a menu
/// would reach into the duel that it starts. They lose sight of a finger that no longer hits; to drag a
/// point, hand it to a `TouchBase`.
class CatchingTouch : public TouchBase {
public:
    /// With a null name, fingers are caught silently.
    CatchingTouch(ComponentCode code, float radius, char const* eventName)
        : _radius(radius), _eventName(eventName), _code(code) {}

    ComponentCode getCode() const final { return _code; }
    bool canHit() const final { return true; }
    void touchTest(TouchRecord const& touch) final;

protected:
    /// Asked only while there is a point.
    virtual bool _isHitBy(TouchRecord const& touch) const = 0;

    float const _radius;

private:
    void reportHit(TouchRecord const& touch);

    cstl::StringDC<char> _eventName;
    ComponentCode _code;
};

} // namespace ap::touch

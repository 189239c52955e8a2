#pragma once

#include "game/ap/ActionPoint.h"
#include "game/ap/trail/RibbonTrail.h"

namespace ap::trail {

/// Base of the objects with which developers look at a ribbon: an active point in no list, whose joints a
/// script adds by hand. They never age, and the ribbon is drawn on every `gm::RenderEvent`. Scripts own it.
class TrailTestPoint : public ActionPoint {
public:
    ~TrailTestPoint() override;

    void testRender(cam::Camera* camera);

protected:
    /// The point's drawing shows nothing, and has this size.
    TrailTestPoint(ComponentPtr<RibbonTrail> trail, float drawingSize);

    /// Not in the point's slot, where a script could replace it. Null when memory had run out.
    ComponentPtr<RibbonTrail> const _trail;
};

} // namespace ap::trail

#pragma once

#include "game/ap/IComponent.h"

namespace ap {

/// What a point looks like, and how it comes and goes. The end of either animation is reported to
/// `ActionPoint::onDrawingFinished`.
class IDrawing : public ComponentOfKind<ComponentKind::Drawing> {
public:
    virtual void appear() = 0;
    virtual void disappear() = 0;
    /// Only while there is a point.
    virtual void render() = 0;
    /// Ends at once what shows without `render`.
    virtual void leaveScene() {}
    /// In pixels. Hit circles and trails are sized by it.
    virtual float getSize() const = 0;

protected:
    void _reportFinished() const;
};

} // namespace ap

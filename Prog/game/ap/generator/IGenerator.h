#pragma once

#include "game/ap/IComponent.h"

namespace ap {

/// Decides when an activated point comes into play: it starts the point appearing, once, and until it is
/// ready the point doesn't move. Only its point calls it.
class IGenerator : public ComponentOfKind<ComponentKind::Generator> {
public:
    virtual void update(float dt) = 0;
    virtual void reset() = 0;
    virtual bool isReady() const = 0;
};

} // namespace ap

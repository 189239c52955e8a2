#pragma once

#include "game/ap/IComponent.h"

namespace ap::trail {

/// What a moving point leaves behind. Only its point calls it.
class ITrail : public ComponentOfKind<ComponentKind::Trail> {
public:
    virtual void render() = 0;
    virtual void update(float dt) = 0;
};

} // namespace ap::trail

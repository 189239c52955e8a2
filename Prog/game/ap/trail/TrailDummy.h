/*
 * Does nothing on update or render, so a subclass overrides only what it needs.
 */
#pragma once

#include "game/ap/trail/ITrail.h"

namespace ap::trail {

/// No trail.
class TrailDummy : public ITrail {
public:
    ComponentCode getCode() const override { return APT_DUMMY; }
    void render() override {}
    void update(float) override {}
};

} // namespace ap::trail

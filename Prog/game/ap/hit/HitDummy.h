/*
 * Gives the answers of a point that strikes nothing; `ShootHit` falls back on its empty area while
 * it has no point.
 */
#pragma once

#include "game/ap/hit/IHit.h"

namespace ap::hit {

/// Never hits.
class HitDummy : public IHit {
public:
    ComponentCode getCode() const override { return PH_DUMMY; }
    void hitTest(target::Target const&) override {}
    HitArea getHitArea() const override { return {math::vZero, 0}; }
    bool willHit(target::Target const&) const override { return false; }
};

} // namespace ap::hit

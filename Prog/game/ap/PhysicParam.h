#pragma once

#include "luax/CachedTable.h"

namespace ap {

/// The scripts' tuning of the action points, read once from their table. A value that is missing or of the
/// wrong type is 0, false or empty. Lengths are pixels and times are seconds, unless noted. The values
/// without a comment mean something only to scripts.
struct PhysicParam final : luax::MacroCachedTable<PhysicParam> {
    PhysicParam(luax::Object const& table, bool logMismatch) : MacroCachedTable(table, logMismatch) {
        endReading();
    }

    /// What radial physics flees from, in UCS.
    luax::Cached<math::Vector2> centerPos{"centerPos"};
    /// These two move radial and trail physics.
    luax::Cached<float> startSpeed{"startSpeed"};
    luax::Cached<float> acceleration{"acceleration"};
    luax::Cached<float> maxSpeed{"maxSpeed"};
    /// How long a wait generator holds its point back.
    luax::Cached<float> drawTime{"drawTime"};
    /// How long trail physics rests before it moves.
    luax::Cached<float> waitTime{"waitTime"};
    luax::Cached<float> accelerationRadial{"accelerationRadial"};
    /// How far from the screen's centre trail physics may aim.
    luax::Cached<float> centerDelta{"centerDelta"};
    luax::Cached<bool> visibleDamage{"visibleDamage"};
    /// The scale of movie drawings.
    luax::Cached<float> pointScale{"pointScale"};
    /// A shot's hit radius for each pixel of its drawing's size.
    luax::Cached<float> pointHitAreaScale{"pointHitAreaScale"};
    luax::Cached<float> pointAttackCatchScale{"pointAttackCatchScale"};
    luax::Cached<bool> pointDrawHitArea{"pointDrawHitArea"};
    luax::Cached<bool> enableDalvek{"enableDalvek"};
    luax::Cached<float> maxShootSpeed{"maxShootSpeed"};
    /// The speed of shots and of thrown stars.
    luax::Cached<float> shootSpeed{"shootSpeed"};
    /// The radii of the plain touch components, and of their "error" variants.
    luax::Cached<float> fingerRadiusAttack{"fingerRadiusAttack"};
    luax::Cached<float> fingerRadiusError{"fingerRadiusError"};
    /// How fast and how far loose physics drifts.
    luax::Cached<float> looseSpeed{"looseSpeed"};
    luax::Cached<float> looseDistance{"looseDistance"};
    /// The depths at which a scaling movie's flight starts and ends.
    luax::Cached<float> scalingFlashNear{"scalingFlashNear"};
    luax::Cached<float> scalingFlashFar{"scalingFlashFar"};
    /// Dragged points fuse when they are closer than this, in UCS.
    luax::Cached<float> UCSfusionRadius{"UCSfusionRadius"};
    luax::Cached<luax::Object::Text> appear{"appear"};
    luax::Cached<luax::Object::Text> disappear{"disappear"};
    /// How long fixed and slightly moving points stay, and how far the latter stray.
    luax::Cached<float> fixedLifeTime{"fixedLifeTime"};
    luax::Cached<float> slightlyMovingRadius{"slightlyMovingRadius"};
};

} // namespace ap

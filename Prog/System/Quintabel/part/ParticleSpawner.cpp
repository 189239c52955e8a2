/*
 * Draws the start values of one particle and turns them into a place and a velocity. The emitter's
 * matrix, or a random point of the surface relative to it, gives the origin and the axes. The
 * generator is shared, so one draw more or less here changes the values of the particles that
 * follow, in other systems too.
 */
#include "part/ParticleSpawner.h"

#include "part/AnimDirectionalParams.h"
#include "part/IEmitSurface.h"
#include "part/ParticleRandom.h"

namespace part {
namespace {

constexpr float radiansPerDegree = 0.017453292f;
constexpr float halfTurn = 180;
constexpr float fullTurn = 360;

math::Matrix43 pickPlace(IEmitSurface const& surface, math::Matrix43 const& world) {
    math::RandGen& generator = getRandGen();
    float const u = drawUniform(generator);
    float const v = drawUniform(generator);
    float const w = drawUniform(generator);
    // Surface points are drawn in fours, and the tuned effects depend on the sequence.
    generator.getUInt32();

    math::Matrix43 point;
    surface.getEmitMatrix(u, v, w, point);
    return point * world;
}

float draw(float base, float spread) {
    return base + drawUniform(getRandGen()) * spread;
}

} // namespace

ParticleState ParticleSpawner::spawn(math::Vector3 const& distanceBack) const {
    math::Matrix43 const place = surface ? pickPlace(*surface, world) : world;

    // Always these eight draws, in this order, whether or not the emitter uses them.
    float const angle = draw(-halfTurn, fullTurn);
    float const azimuth = draw(-halfTurn, fullTurn) * radiansPerDegree;
    float const polar = draw(params.spreadFrom / 2, (params.spreadFrom - params.spread) / 2);
    float const twist = draw(params.twistSpeed, params.twistSpeedDisp);
    // The draw stands before the flag, because `&&` would otherwise skip it when the flag is off
    // and shift the later draws.
    bool const isReversed = draw(0, 1) < 0.5f && params.isTwistDirRand;
    // The speed curve scales the base speed but not its spread.
    float const speed = draw(params.speed * speedFactor, params.speedDisp);
    float const lifetime = draw(params.timeLife, params.timeLifeDisp);
    float const sizeFactor = draw(params.scaleMin, params.scaleMax - params.scaleMin);

    float const sideways = std::sin(polar);
    // A polar angle of 0 points along the second axis, and the azimuth turns around it.
    // Normalising keeps a scaled matrix from changing the speed.
    math::Vector3 const direction = place.rows[0] * (std::sin(azimuth) * sideways) +
                                    place.rows[2] * (std::cos(azimuth) * sideways) +
                                    place.rows[1] * std::cos(polar);
    math::Vector3 const velocity = math::normalized(direction) * speed * scale;
    math::Vector3 const position = place.translation() - distanceBack;
    // The mover reads neither `curveScale` nor `colour`, and writes both anew for the particles
    // that survive.
    return {.position = {position.x, position.y, position.z},
            .angle = angle,
            .velocity = {velocity.x, velocity.y, velocity.z},
            .twist = isReversed ? -twist : twist,
            .lifetime = lifetime,
            .remaining = lifetime,
            .curveScale = 1,
            .colour = params.color,
            .sizeFactor = sizeFactor};
}

} // namespace part

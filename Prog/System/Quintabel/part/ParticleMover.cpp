/*
 * Copies the survivors of a run behind the records that the writer already counts, each aged,
 * moved and coloured for its own time step. The new velocity is found first, and the place follows
 * from it. The records stay uncommitted, so several runs can be advanced one after the other, and
 * the box grows over these calls.
 */
#include "part/ParticleMover.h"

#include "part/AnimDirectionalParams.h"

#include <algorithm>
#include <cfloat>

namespace part {
namespace {

using lanes::Floats;

constexpr float largestByte = 255;

/// The life curves' values at one age.
struct LifeSample {
    Floats colour;
    float scale;
    float accel;
};

/// `intervals` is the number of samples less one.
LifeSample sampleLife(AnimDirectionalVectorSpline::Entry const* entries, float intervals, float fraction) {
    // A negative or NaN fraction gives the first sample. With 5 samples, a fraction of 0.6 gives
    // the place 2.4: index 2, and a share of 0.4 towards the next.
    float const place = (fraction > 0 ? std::min(fraction, 1.0f) : 0) * intervals;
    auto const index = static_cast<int32_t>(place);
    float const share = place - static_cast<float>(index);
    auto const blend = [share](void const* from, void const* to) {
        return lanes::load(from) + share * (lanes::load(to) - lanes::load(from));
    };
    // Four floats are loaded but two are used, so `accel` must directly follow `scale` in the
    // entry.
    Floats const motion = blend(&entries[index].scale, &entries[index + 1].scale);
    return {blend(&entries[index].red, &entries[index + 1].red), motion[0], motion[1]};
}

Floats channelsOf(gfx::Argb color) {
    constexpr float perByte = 0.003921569f;
    auto const byte = [color](int shift) { return static_cast<float>(color >> shift & 0xFF); };
    return Floats{byte(16), byte(8), byte(0), byte(24)} * perByte;
}

uint32_t packPremultiplied(Floats colour) {
    float const alpha = colour[3];
    // Adding 0.5 before the truncation rounds to the nearest byte: red 1 at alpha 0.5 gives 127.5
    // + 0.5, so 128.
    lanes::Words const bytes =
        lanes::saturate(colour * Floats{alpha, alpha, alpha, 1} * largestByte + 0.5f, largestByte);
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | bytes[3] << 24;
}

/// Lengthens the velocity, and leaves the twist in the last lane as it is.
Floats accelerate(Floats motion, float gain) {
    Floats const squares = motion * motion;
    float const length = std::sqrt(squares[0] + squares[1] + squares[2]);
    // A particle at rest gets the divisor 1, which avoids a division by zero and leaves it at
    // rest. Velocity (3, 0, 4) with a gain of 1 gives the factor 6 / 5.
    float const speed = length != 0 ? length : 1;
    float const factor = (gain + speed) / speed;
    return motion * Floats{factor, factor, factor, 1};
}

} // namespace

// The box starts inside out, so that the first place sets both corners.
ParticleMover::ParticleMover(AnimDirectionalParams const& params, math::Vector3 const& drift, float scale)
    : _params(params),
      _drift{drift.x, drift.y, drift.z, 0},
      _radius(scale * std::max(params.width, params.height) / 2),
      _boundsMin(lanes::all(FLT_MAX)),
      _boundsMax(lanes::all(-FLT_MAX)) {}

void ParticleMover::advance(std::span<ParticleState const> run, Times times, ParticleBuffer::Writer& writer) {
    // Copies, because the compiler must assume that writing a particle changes the originals.
    AnimDirectionalVectorSpline::Entry const* const curve = _params.vectorSpline->entries;
    auto const intervals = static_cast<float>(_params.vectorSpline->count - 1);
    Floats const baseColour = channelsOf(_params.color);
    Floats const gravity{0, _params.gravity, 0, 0};
    Floats const drift = _drift;
    Floats low = _boundsMin;
    Floats high = _boundsMax;

    float largestSize = 0;
    auto steps = static_cast<float>(times.firstStep);
    ParticleState* out = writer.writePointer() + writer.count;
    for (ParticleState const& particle : run) {
        // The step counts dropped particles too, since the time depends on the place in the run,
        // not among the survivors.
        float const t = times.base + steps++ * times.step;
        float const lifetime = particle.lifetime;
        float const remaining = particle.remaining - t;
        float const sizeFactor = particle.sizeFactor;
        if (!(remaining > 0)) {
            continue;
        }
        LifeSample const life = sampleLife(curve, intervals, 1 - remaining / lifetime);
        Floats const motion = accelerate(lanes::load(particle.velocity), t * life.accel) - gravity * t;
        // The drift moves the particle but stays out of the stored velocity, or it would add up
        // from update to update. The last lane turns the angle by the twist.
        Floats const place = lanes::load(particle.position) + (motion + drift) * t;

        lanes::store(out->position, place);
        lanes::store(out->velocity, motion);
        out->lifetime = lifetime;
        out->remaining = remaining;
        out->curveScale = life.scale;
        out->colour = packPremultiplied(baseColour * life.colour);
        out->sizeFactor = sizeFactor;
        ++out;

        // The place goes first, so that a NaN in it leaves the box as it was.
        low = lanes::min(place, low);
        high = lanes::max(place, high);
        largestSize = std::max(largestSize, sizeFactor * life.scale);
    }
    writer.count = static_cast<uint32_t>(out - writer.writePointer());
    _boundsMin = low - largestSize * _radius;
    _boundsMax = high + largestSize * _radius;
}

math::AABB ParticleMover::bounds() const {
    return {{_boundsMin[0], _boundsMin[1], _boundsMin[2]}, {_boundsMax[0], _boundsMax[1], _boundsMax[2]}};
}

} // namespace part

#pragma once

#include "datamng/ExtPtr.h"
#include "gfx/Color.h"
#include "part/AnimDirectionalParticleFrame.h"
#include "part/AnimDirectionalVectorSpline.h"

#include <array>

namespace gfx::tex {
class Texture;
}

namespace gsf2 {
class EXPORTER_ITEM;
}

namespace part {

/// The numbers with which a parameter record starts. A "Disp" is the range of a random addition to the value
/// of the same name. Flags are words that hold 0 or 1.
struct AnimDirectionalSettings {
    /// The particles follow the emitter's movement, by the share `speedInheritCoeff`.
    uint32_t moveParticles;
    /// The node's scale multiplies the particles' size and launch speed.
    uint32_t scaleParticles;
    float speedInheritCoeff;
    float scaleMin;
    float scaleMax;
    float speed;
    float speedDisp;
    /// Particles a second.
    float intensity;
    /// Below 1 there is no limit.
    int32_t maxParticlesCount;
    gfx::Argb color;
    /// The view depths between which particles are drawn.
    float distNear;
    float distFar;
    float timeLife;
    float width;
    float height;
    float timeLifeDisp;
    /// Radians. The angle from the node's Y axis is `spreadFrom / 2` plus up to `(spreadFrom - spread) / 2`.
    float spreadFrom;
    float spread;
    float gravity;
    /// Degrees a second.
    float twistSpeed;
    float twistSpeedDisp;
    uint32_t isTwistDirRand;
    /// Quads are turned along their motion, not by their own angle.
    uint32_t orientOnSpeed;
    /// Columns and rows of frames. With more than one of either, the particles run through their frames.
    int32_t sDivisions;
    int32_t tDivisions;
    float frameChangeRate;
    /// The timeline advances by `fixedTime` with every update, however long the frame took.
    uint32_t useFixedTime;
    float fixedTime;
};

/// All that describes one emitter. Any number of systems may read one record. One in an image owns nothing;
/// one that was read from a setup file owns its curves and frames until `release`.
struct AnimDirectionalParams : AnimDirectionalSettings {
    using Spline = math::spline::UniformSpline;
    /// Gives the curve that a variable of the item names, for the record to own; or null.
    using SplineLoader = Spline* (*)(gsf2::EXPORTER_ITEM const& item, char const* key);

    /// The setup variable of a curve, and its field.
    struct Curve {
        char const* key;
        Spline* AnimDirectionalParams::*field;
    };

    /// All eight, in the order in which they are stored and read. The first two are the timeline's.
    static std::array<Curve, 8> const curves;

    /// All zero.
    AnimDirectionalParams();
    explicit AnimDirectionalParams(datacompile::Input& in);

    /// Fills all of an empty record but the texture and the frames. False, holding no curves, when an
    /// obligatory parameter is missing or the life curves can't be merged; each reason is logged.
    bool readSetup(gsf2::EXPORTER_ITEM const& item, SplineLoader loadSpline, bool keepTimelineSplines);

    /// What `vectorSpline` is merged from.
    AnimDirectionalVectorSpline::Curves lifeCurves() const;

    /// Frees the curves and the frames, lets go of the texture and zeroes the rest.
    void release();

    /// Image hook.
    bool _Validator() const { return vectorSpline != nullptr; }

    /// Factors over the timeline. A missing one counts as 1.
    Spline* spl_gl_intensity;
    Spline* spl_gl_speed;
    /// The sources of `vectorSpline`, which may have been dropped.
    Spline* spl_tl_color_a;
    Spline* spl_tl_color_r;
    Spline* spl_tl_color_g;
    Spline* spl_tl_color_b;
    Spline* spl_tl_scale;
    Spline* spl_tl_accel;
    /// The seconds that the timeline takes from 0 to 1.
    float splinePeriod;
    datamng::ExtPtr<gfx::tex::Texture> texture;
    uint32_t isAdditive;
    /// Quads are drawn as if they lay in the near plane.
    uint32_t isZIgnored;
    /// Brings the depth of the quads, but not their size, nearer.
    float zOffset;
    /// A `TimeController::PlayType`, and its range.
    uint32_t playType;
    float playFrom;
    float playTo;
    /// Never null in a record that systems run on.
    AnimDirectionalVectorSpline* vectorSpline;
    /// In the default pool, when they are the record's own.
    AnimDirectionalParticleFrame const* frames;
    uint32_t frameCount;

private:
    static constexpr size_t firstLifeCurve = 2;

    void _releaseCurves(size_t first);
};

IMAGE_LAYOUT(AnimDirectionalParams, 188, (speedInheritCoeff, 8), (intensity, 28), (color, 36), (timeLife, 48),
             (spreadFrom, 64), (twistSpeed, 76), (sDivisions, 92), (fixedTime, 108), (spl_gl_intensity, 112),
             (spl_tl_accel, 140), (splinePeriod, 144), (texture, 148), (playType, 164), (vectorSpline, 176),
             (frames, 180), (frameCount, 184));

} // namespace part

/*
 * Builds, relocates and frees parameter records, with one table of member pointers for the eight
 * curve fields. The constructors and the release walk that table, so a curve missing from it would
 * be neither cleared, relocated nor freed. `release` ends by assigning a fresh record, which can
 * be filled again.
 */
#include "part/AnimDirectionalParams.h"

#include "datacompile/AutoRegister.h"
#include "mem/New.h"
#include "spline/UniformSpline.h"

DATACOMPILE_REGISTER(part::AnimDirectionalParams);
DATACOMPILE_REGISTER(part::AnimDirectionalParticleFrame);

namespace part {

// Position counts: `_releaseCurves(2)` frees entries 2 to 7 and spares the two timeline curves.
constinit std::array<AnimDirectionalParams::Curve, 8> const AnimDirectionalParams::curves = {{
    {"spl_gl_intensity", &AnimDirectionalParams::spl_gl_intensity},
    {"spl_gl_speed", &AnimDirectionalParams::spl_gl_speed},
    {"spl_tl_color_a", &AnimDirectionalParams::spl_tl_color_a},
    {"spl_tl_color_r", &AnimDirectionalParams::spl_tl_color_r},
    {"spl_tl_color_g", &AnimDirectionalParams::spl_tl_color_g},
    {"spl_tl_color_b", &AnimDirectionalParams::spl_tl_color_b},
    {"spl_tl_scale", &AnimDirectionalParams::spl_tl_scale},
    {"spl_tl_accel", &AnimDirectionalParams::spl_tl_accel},
}};

AnimDirectionalParams::AnimDirectionalParams()
    : AnimDirectionalSettings{},
      splinePeriod(0),
      isAdditive(0),
      isZIgnored(0),
      zOffset(0),
      playType(0),
      playFrom(0),
      playTo(0),
      vectorSpline(nullptr),
      frames(nullptr),
      frameCount(0) {
    for (Curve const& curve : curves) {
        this->*curve.field = nullptr;
    }
}

// Only the texture is initialised here; the plain numbers keep the bytes that the image already
// holds.
AnimDirectionalParams::AnimDirectionalParams(datacompile::Input& in) : texture(in) {
    for (Curve const& curve : curves) {
        in.relocate(this->*curve.field);
    }
    in.relocate(vectorSpline);
    in.relocateArray(frames, frameCount);
    in.record(this);
}

// Filled by position, with alpha fourth although the table lists it before red; a swap would
// compile and mix up the channels.
AnimDirectionalVectorSpline::Curves AnimDirectionalParams::lifeCurves() const {
    return {spl_tl_color_r, spl_tl_color_g, spl_tl_color_b, spl_tl_color_a, spl_tl_scale, spl_tl_accel};
}

void AnimDirectionalParams::release() {
    delete vectorSpline;
    _releaseCurves(0);
    mem::freeArray(mem::defaultPool(), frames);
    *this = AnimDirectionalParams();
}

void AnimDirectionalParams::_releaseCurves(size_t first) {
    for (Curve const& curve : std::span(curves).subspan(first)) {
        math::spline::OwnedUniformSpline const released(std::exchange(this->*curve.field, nullptr));
    }
}

} // namespace part

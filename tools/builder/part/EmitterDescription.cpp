/*
 * Gives an emitter its starting values and prints it as the text of a setup file. `Variables`
 * collects typed lines in the order of the calls and wraps them into a named section. The text has
 * an unnamed section for the emitter itself, followed by one for its texture. Curves appear only
 * as file names, and their keys are stored elsewhere.
 */
#include "tools/builder/part/EmitterDescription.h"

#include <limits>
#include <sstream>

namespace builder {
namespace {

/// The lines of a setup section.
class Variables {
public:
    // Nine significant digits are enough to read every float back exactly. The price is that 0.1
    // is printed as 0.100000001.
    Variables() { _text.precision(std::numeric_limits<float>::max_digits10); }

    void floats(std::initializer_list<std::pair<char const*, float>> values) { _add("Float", values); }
    void ints(std::initializer_list<std::pair<char const*, int32_t>> values) { _add("Int", values); }
    void bools(std::initializer_list<std::pair<char const*, uint32_t>> values) { _add("Bool", values); }

    // The value is put between the quotes as it is, without any escapes.
    void text(char const* name, std::string const& value) {
        _text << "Text " << name << " = \"" << value << "\"\n";
    }

    // Splits the word from the top byte down, so 0xFF8040FF becomes {255, 128, 64, 255}.
    void color(char const* name, gfx::Argb value) {
        _text << "ARGB " << name << " = {" << (value >> 24) << ", " << (value >> 16 & 0xFF) << ", "
              << (value >> 8 & 0xFF) << ", " << (value & 0xFF) << "}\n";
    }

    std::string section(std::string const& name) const {
        return ".Setup " + name + '\n' + _text.str() + ".End\n";
    }

private:
    template <class Values>
    void _add(char const* type, Values values) {
        for (auto const& [name, value] : values) {
            _text << type << ' ' << name << " = " << value << '\n';
        }
    }

    std::ostringstream _text;
};

} // namespace

// The empty braces give the inherited settings defined values before the body runs, so the fields
// that it passes over are not left to chance. The members that the description adds get theirs
// from the header.
EmitterDescription::EmitterDescription(std::string emitterName, std::string pictureName)
    : AnimDirectionalSettings{}, name(std::move(emitterName)), picture(std::move(pictureName)) {
    scaleMin = scaleMax = width = height = timeLife = 1;
    intensity = 10;
    color = gfx::opaqueWhite;
    distFar = 1000;
    // One by one leaves a texture whole, as a single frame.
    sDivisions = tDivisions = 1;
    frameChangeRate = 1;
    fixedTime = -1;
}

std::string EmitterDescription::setupText() const {
    Variables emitter;
    // clang-format off
    emitter.floats({
        {"intensity", intensity}, {"splinePeriod", splinePeriod}, {"fixedTime", fixedTime},
        {"playFrom", playFrom}, {"playTo", playTo}, {"timeLife", timeLife}, {"timeLifeDisp", timeLifeDisp},
        {"speed", speed}, {"speedDisp", speedDisp}, {"speedInheritCoeff", speedInheritCoeff},
        {"spreadFrom", spreadFrom}, {"spread", spread}, {"gravity", gravity},
        {"twistSpeed", twistSpeed}, {"twistSpeedDisp", twistSpeedDisp},
        {"width", width}, {"height", height}, {"scaleMin", scaleMin}, {"scaleMax", scaleMax},
        {"distNear", distNear}, {"distFar", distFar}, {"zOffset", zOffset}, {"frameChangeRate", frameChangeRate}});
    emitter.ints({
        {"maxParticlesCount", maxParticlesCount}, {"sDivisions", sDivisions}, {"tDivisions", tDivisions}});
    emitter.bools({
        {"moveParticles", moveParticles}, {"scaleParticles", scaleParticles}, {"useFixedTime", useFixedTime},
        {"isTwistDirRand", isTwistDirRand}, {"orientOnSpeed", orientOnSpeed},
        {"isAdditive", isAdditive}, {"isZIgnored", isZIgnored}});
    // clang-format on
    emitter.color("color", color);
    // The play type serves as an index, so the table of names must follow the order of the
    // enumeration.
    emitter.text("startAnimationStateName", part::TimeController::playTypeNames[playType]);
    // `writeEmitterSource` builds its file names from the same keys, so the two must change
    // together.
    for (auto const& curve : part::AnimDirectionalParams::curves) {
        emitter.text(curve.key, std::string(curve.key) + ".spl");
    }

    Variables texture;
    texture.text("texName", picture);
    return emitter.section("") + texture.section("texture");
}

} // namespace builder

/*
 * Looks up and sets the installed project's parameters, and evaluates the curves that read them.
 */
#include "sound2/data/GameParameter.h"

#include "datacompile/AutoRegister.h"
#include "sound2/data/SoundProject.h"

DATACOMPILE_REGISTER(sound2::GameParameter);
DATACOMPILE_REGISTER(sound2::CurveSegment);
DATACOMPILE_REGISTER(sound2::RTPCCurve);

namespace sound2 {

GameParameter* findGameParameter(char const* name) {
    if (!SoundProject::current()) {
        return nullptr;
    }
    auto& parameters = SoundProject::current()->gameParameters;
    auto const nameOf = [](GameParameter const& parameter) { return std::string_view(parameter.name); };
    // The binary search needs the project's parameters sorted by name.
    GameParameter* const found = std::ranges::lower_bound(parameters, name, {}, nameOf);
    return found != parameters.end() && nameOf(*found) == name ? found : nullptr;
}

void setGameParameter(char const* name, float value) {
    if (GameParameter* const parameter = findGameParameter(name)) {
        // The order of the arguments matters for NaN: both comparisons fail, and `std::min` then
        // returns its first argument, the maximum.
        parameter->value =
            value < parameter->minValue ? parameter->minValue : std::min(parameter->maxValue, value);
    }
}

bool RTPCCurve::_Validator() const {
    // `evaluateCurve` reads a point without checking that there is one, so an empty curve must
    // fail here.
    return parameter && !points.empty() &&
           std::ranges::all_of(points, [](CurveSegment const& point) { return point.shape < shapeCount; });
}

float RTPCCurve::evaluateCurve(float value) const {
    CurveSegment const* const to = std::ranges::lower_bound(points, value, {}, &CurveSegment::inValue);
    if (to == points.begin()) {
        return to->outValue;
    }
    CurveSegment const* const from = to - 1;
    if (to == points.end()) {
        return from->outValue;
    }
    // `from` lies strictly below `value` and `to` at or above it, so the divisor isn't zero even
    // when points share an `inValue`. Between points at 0 and 10, a value of 4 gives 0.4.
    float const t = (value - from->inValue) / (to->inValue - from->inValue);
    return from->outValue + (to->outValue - from->outValue) * interpolate(to->shape, t);
}

} // namespace sound2

#include "platform/sensors/Surroundings.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform {

Surroundings& Surroundings::instance() {
    static Surroundings surroundings;
    return surroundings;
}

void Surroundings::turn(float azimuth, float pitch) {
    // The tilt sensor counts its azimuth from the south, so the phone starts out facing north.
    constexpr Triple facingNorth = {180, 0, 0};
    constexpr float horizontalField = 30;
    constexpr float verticalField = -40;

    auto const [oldAzimuth, oldPitch, roll] = tilt.value_or(facingNorth);
    float const newAzimuth = std::fmod(oldAzimuth + azimuth + 360, 360.0f);
    tilt = {newAzimuth, std::clamp(oldPitch + pitch, -90.0f, 90.0f), roll};
    float const radians = newAzimuth * std::numbers::pi_v<float> / 180;
    magnetic = {-horizontalField * std::sin(radians), horizontalField * std::cos(radians), verticalField};
}

} // namespace platform

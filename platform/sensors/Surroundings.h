#pragma once

#include <array>
#include <functional>
#include <optional>

namespace platform {

/// Where the phone is and how it is held, as the event file and the arrow keys have it. UI thread only.
struct Surroundings {
    using Triple = std::array<float, 3>;

    struct Position {
        double latitude = 0;
        double longitude = 0;
    };

    static Surroundings& instance();

    /// Turns the phone clockwise and tips it, by degrees; the magnetic field follows.
    void turn(float azimuth, float pitch);

    /// Whether the phone has motion sensors at all: only when something can feed them.
    bool hasSensors = false;
    // Nothing is reported until there is a value.
    std::optional<Triple> magnetic; ///< x, y, z in microtesla.
    std::optional<Triple> tilt;     ///< Azimuth, pitch, roll in degrees.
    std::optional<Position> position;
};

} // namespace platform

#pragma once

#include "part/AnimDirectionalParams.h"
#include "part/TimeController.h"
#include "spline/KeySpline.h"

#include <string>
#include <vector>

namespace builder {

/// An emitter, with the fields of `part::AnimDirectionalParams`. It starts out as a source of ten white
/// particles a second, which are one unit large, stand still and live for a second.
struct EmitterDescription : part::AnimDirectionalSettings {
    /// Straight lines between {time, value} keys, with times from 0 to 1.
    using Curve = std::vector<math::spline::KeySpline::Key>;

    static Curve constant(float value) { return {{0, value}, {1, value}}; }

    /// `pictureName` names a picture of the atlas, or else a texture that the divisions cut into frames.
    EmitterDescription(std::string emitterName, std::string pictureName);

    /// In the order of `part::AnimDirectionalParams::curves`.
    std::array<Curve const*, 8> curves() const {
        return {&emission, &launchSpeed, &alpha, &red, &green, &blue, &scale, &accel};
    }

    /// The text of its setup file, which calls each spline file after its variable, with ".spl".
    std::string setupText() const;

    std::string name;
    std::string picture;

    /// Over the timeline.
    Curve emission = constant(1);
    Curve launchSpeed = constant(1);
    /// Over a particle's life.
    Curve alpha = constant(1);
    Curve red = constant(1);
    Curve green = constant(1);
    Curve blue = constant(1);
    Curve scale = constant(1);
    Curve accel = constant(0);

    float splinePeriod = 1;
    bool isAdditive = false;
    bool isZIgnored = false;
    float zOffset = 0;
    part::TimeController::PlayType playType = part::TimeController::CyclePlaying;
    float playFrom = 0;
    float playTo = 1;
};

} // namespace builder

#pragma once

#include "tools/builder/Output.h"

namespace support {

struct SliderOptions {
    bool isAnimated = true;
    /// Links the emitters "fire_big" and "smoke" to the node "block", and "fire_small" to "root".
    bool hasEffects = false;
    /// An ambient light that lets only green through.
    bool hasLight = false;
};

/// The file of an asset with a red unit square, the submesh "face" of the node "block", and the camera
/// "front", which looks at it from +Z and shows eight units across. In the state "rest" the block is at the
/// origin; in "slide" it moves two units along +X in a fifth of a second, and raises the event "arrived".
builder::Bytes sliderAsset(std::string const& path, SliderOptions const& options = {});

} // namespace support

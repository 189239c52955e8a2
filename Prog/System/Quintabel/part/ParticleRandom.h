#pragma once

#include "math/RandGen.h"

namespace part {

/// The generator that all systems share, apart from the process's. It is never reseeded. UI thread only.
inline math::RandGen& getRandGen() {
    static constinit math::RandGen generator;
    return generator;
}

/// One step of a generator, as a number from 0 to 1.
inline float drawUniform(math::RandGen& generator) {
    return static_cast<float>(generator.getInt()) * 0x1p-31f;
}

} // namespace part

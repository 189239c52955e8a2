#pragma once

#include "crt/ext/DisplayDescription.h"

namespace gfx {

/// Starts and stops what all drawing stands on: the state cache, the device, the common textures and the
/// shader manager. UI thread.
class System {
public:
    /// False, with nothing started, when there is no GL surface to be had.
    static bool init(crt::ext::DisplayDescription const& display);
    /// Does nothing unless started.
    static void term();
};

} // namespace gfx

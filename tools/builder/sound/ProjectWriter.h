#pragma once

#include "tools/builder/sound/SoundBank.h"

namespace builder {

/// Lays a bank's nodes, parameters and events out as the root of an empty image.
sound2::SoundProject& writeSoundProject(SoundBank const& bank, Image& image);

} // namespace builder

#pragma once

#include "part/ParticleQuad.h"

#include <span>

namespace part {

/// Orders the keys from far to near in linear time; those of one depth keep their order. `scratch` has room
/// for as many. Gives the sorted keys, which lie in either array.
std::span<ParticleSortKey const> sortFarToNear(std::span<ParticleSortKey> keys, ParticleSortKey* scratch);

} // namespace part

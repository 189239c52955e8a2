#pragma once

#include "anim/Network.h"
#include "anim/reader/ReadContext.h"

namespace anim {

/// The network that a file describes or, for a null or empty path, the default one. Null when that fails.
/// It is read by `cstl::Singleton<NetworkReader>` if there is one, so that added readers take part.
std::unique_ptr<Network> loadNetwork(char const* path, ClipSet const& clipSet, NodeMapping const* nodeMapping,
                                     uint32_t boneCount, uint32_t customChannelCount);

/// One machine that starts in "initialState", on the first frame of the first clip, and can be asked into a
/// state for any clip from anywhere. Each plays once, and reports "end". Null for a set without clips or,
/// with an error in the log, of more than 512.
std::unique_ptr<Network> createDefaultNetwork(ClipSet const& clipSet, NodeMapping const* nodeMapping);

} // namespace anim

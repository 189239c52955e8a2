#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>

namespace anim {

/// For each bone and extra channel of a target, the entry of a clip that drives it. Where a mapping may be
/// null, that is the identity. Outside an image it owns its indices.
struct NodeMapping {
    static constexpr int32_t noSource = -1;

    /// Nothing has a source yet.
    NodeMapping(uint32_t bones, uint32_t extras);
    explicit NodeMapping(datacompile::Input& in);
    NodeMapping(NodeMapping const&) = delete;
    NodeMapping& operator=(NodeMapping const&) = delete;
    ~NodeMapping();

    std::span<int32_t> boneSources() const { return {indices, boneCount}; }
    std::span<int32_t> extraSources() const { return {indices + boneCount, extraCount}; }

    uint32_t boneCount;
    uint32_t extraCount;
    int32_t* indices;
};

IMAGE_LAYOUT(NodeMapping, 12, (boneCount, 0), (extraCount, 4), (indices, 8));

} // namespace anim

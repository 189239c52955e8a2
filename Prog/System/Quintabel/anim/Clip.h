#pragma once

#include "anim/EventOwner.h"

namespace anim {

/// Recorded motion of some bones, some extra channels and perhaps a root. Playing never changes it.
class Clip : public EventOwner {
public:
    /// Which class the clip is. Any other value is never sampled.
    enum class Kind : uint32_t { Uniform, Linear };

    Clip(Kind clipKind, float seconds, uint32_t bones, uint32_t extras)
        : kind(clipKind), duration(seconds), boneCount(bones), extraCount(extras), rootIndex(-1) {}
    explicit Clip(datacompile::Input& in);

    /// Image hook.
    bool _Validator() const;

    Kind kind;
    float duration;
    uint32_t boneCount;
    uint32_t extraCount;
    /// The bone whose motion the root track carries.
    int32_t rootIndex;
};

IMAGE_LAYOUT(Clip, 32, (kind, 12), (duration, 16), (boneCount, 20), (extraCount, 24), (rootIndex, 28));

} // namespace anim

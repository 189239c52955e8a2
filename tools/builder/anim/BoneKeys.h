#pragma once

#include "anim/ClipUniform.h"
#include "anim/Pose.h"

namespace builder {

class Image;

/// Fills an entry of a clip in `image` from a bone's place in each frame. Channels that never change are
/// stored once, and a scale that is the same on all axes as one number.
void setBoneKeys(Image& image, anim::ClipUniform::Entry& entry, std::span<anim::Bone const> frames,
                 bool isQuantized);

/// The inverse of `Bone::toMatrix`, for a matrix without shear.
anim::Bone toBone(math::Matrix43 const& matrix);

} // namespace builder

/*
 * Samples key-framed clips into a pose. `sampleClipLinear` hands the request callbacks for the
 * root, the bones and the extras. The request chooses which entries to ask for, and the callbacks
 * evaluate their curves or report unset where keys are missing.
 */
#include "anim/ClipLinear.h"

#include "anim/SampleRequest.h"

namespace anim {
namespace {

void sampleBone(ClipLinear::Entry const& entry, float time, Bone& bone) {
    // The evaluators read a first and a last key, so no empty curve may reach them. One empty
    // curve unsets the whole bone, even if the other two have keys.
    if (entry.translation.keys.empty() || entry.rotation.keys.empty() || entry.scale.keys.empty()) {
        return bone.setUnset();
    }
    bone = {evaluateVec3Curve(entry.translation, time), evaluateQuatCurve(entry.rotation, time),
            evaluateVec3Curve(entry.scale, time)};
}

float sampleExtra(Curve<float> const& curve, float time) {
    return curve.keys.empty() ? unset : evaluateFloatCurve(curve, time);
}

} // namespace

// The base is initialised first, so both counts are read before the vectors are moved from.
ClipLinear::ClipLinear(float seconds, std::vector<Entry> bones, std::vector<CustomEntry> extras,
                       Curve<math::Vector3> root)
    : Clip(Kind::Linear, seconds, static_cast<uint32_t>(bones.size()), static_cast<uint32_t>(extras.size())),
      entries(std::move(bones)),
      customEntries(std::move(extras)),
      rootCurve(std::move(root)) {}

void sampleClipLinear(SampleRequest const& request, Pose& pose) {
    auto const& clip = static_cast<ClipLinear const&>(*request.clip);
    if (auto const& rootKeys = clip.rootCurve.keys; rootKeys.empty()) {
        request.clearRoot(pose);
    } else {
        request.sampleRoot(pose, rootKeys.back().value - rootKeys.front().value,
                           [&](float time) { return evaluateVec3Curve(clip.rootCurve, time); });
    }
    request.sampleChannels(
        pose, [&](uint32_t entry, Bone& bone) { sampleBone(clip.entries[entry], request.time, bone); },
        [&](uint32_t entry) { return sampleExtra(clip.customEntries[entry].curve, request.time); });
}

} // namespace anim

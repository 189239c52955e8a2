#pragma once

#include "anim/Clip.h"
#include "anim/NodeMapping.h"
#include "anim/Pose.h"

namespace anim {

/// What a sampler is asked for, and the work that is the same for every kind of clip.
struct SampleRequest {
    /// Gives each channel of `pose` to `sampleBone(entry, bone)` or `sampleExtra(entry)`, or makes it unset
    /// when the clip has no entry for it.
    void sampleChannels(Pose& pose, auto sampleBone, auto sampleExtra) const {
        for (uint32_t i = 0; i < pose.bones.size(); ++i) {
            uint32_t const entry = mapping ? _sourceOf(i, mapping->boneSources()) : i;
            if (entry < clip->boneCount) {
                sampleBone(entry, pose.bones[i]);
            } else {
                pose.bones[i].setUnset();
            }
        }
        for (uint32_t i = 0; i < pose.extras.size(); ++i) {
            uint32_t const entry = mapping ? _sourceOf(i, mapping->extraSources()) : i;
            pose.extras[i] = entry < clip->extraCount ? sampleExtra(entry) : unset;
        }
    }

    /// `rootAt(time)` is the root's position, and `stride` how far one whole play of the clip takes it.
    void sampleRoot(Pose& pose, math::Vector3 const& stride, auto rootAt) const {
        float const duration = clip->duration;
        if (!(duration > 0)) {
            return clearRoot(pose);
        }
        float const before = time - delta;
        math::Vector3 start;
        if (before >= 0 && before <= duration) {
            start = rootAt(before);
        } else {
            // The step has crossed the end of the clip, perhaps more than once.
            float const turn = std::floor(before / duration);
            start = rootAt(before - turn * duration) + stride * turn;
        }
        pose.rootIndex = clip->rootIndex;
        pose.rootPosition->translation = rootAt(time);
        pose.rootDelta->translation = pose.rootPosition->translation - start;
    }

    /// For a clip without root motion.
    static void clearRoot(Pose& pose) {
        pose.rootPosition->translation = pose.rootDelta->translation = math::vZero;
    }

    Clip const* clip;
    /// Null is the identity.
    NodeMapping const* mapping;
    /// Clip time, and the signed step that led to it.
    float time;
    float delta;

private:
    /// A negative index becomes one that no clip has.
    static uint32_t _sourceOf(uint32_t channel, std::span<int32_t const> sources) {
        return static_cast<uint32_t>(channel < sources.size() ? sources[channel] : NodeMapping::noSource);
    }
};

} // namespace anim

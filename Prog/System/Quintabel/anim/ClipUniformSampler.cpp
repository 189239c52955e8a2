/*
 * Samples a clip with one key per frame at the time of a request. That time is turned once into
 * two frames and a fraction, which the bones and extras share. The flags of an entry pick the
 * stored format, and keys are decoded before they are blended. The root callback works out its own
 * frame position for whichever time it is given.
 */
#include "anim/ClipUniform.h"
#include "anim/SampleRequest.h"
#include "cstl/Unaligned.h"

namespace anim {
namespace {

using Entry = ClipUniform::Entry;
using math::Vector3;

/// The two frames around a time, and how far it is from the first to the second.
struct FramePosition {
    uint32_t before;
    uint32_t after;
    float fraction;
};

// At 30 frames a second, 0.25 s is frame 7.5, which gives frames 7 and 8 and the fraction 0.5.
// From the last frame on, both are the last one.
FramePosition framePosition(ClipUniform const& clip, float time) {
    float const frame = clip.frameRate * time;
    // Written this way round so that NaN leaves here along with negative times. A clip without
    // frames must leave too, as `frameCount - 1` would wrap round.
    if (!(frame > 0) || clip.frameCount == 0) {
        return {0, 0, 0};
    }
    uint32_t const last = clip.frameCount - 1;
    // Testing before the cast keeps huge and infinite values away from a conversion that is
    // undefined for them.
    if (frame >= static_cast<float>(last)) {
        return {last, last, 0};
    }
    auto const before = static_cast<uint32_t>(frame);
    float const fraction = frame - static_cast<float>(before);
    // On an exact frame both indices are the same, so the key after it need not exist.
    return {before, fraction > 0 ? before + 1 : before, fraction};
}

/// Channels are not aligned: a pool of constants packs them byte against byte.
template <class T>
T keyAt(std::byte const* storage, uint32_t index) {
    return cstl::loadUnaligned<T>(storage + index * sizeof(T));
}

// One range lies before the keys and serves them all. Both keys are decoded first, as their packed
// bits can't be blended.
template <class Key, class Range>
auto interpolateQuantized(std::byte const* storage, FramePosition const& at) {
    auto const range = keyAt<Range>(storage, 0);
    std::byte const* const stored = storage + sizeof(Range);
    return math::lerp(range.decode(keyAt<Key>(stored, at.before)), range.decode(keyAt<Key>(stored, at.after)),
                      at.fraction);
}

Vector3 sampleVector(std::byte const* storage, bool isConstant, bool isQuantized, FramePosition const& at) {
    auto const plain = [storage](uint32_t frame) {
        return keyAt<keys::PlainVector>(storage, frame).decode();
    };
    // This comes before the quantised case, because a constant is stored plain, with no range in
    // front, whatever the other flag says.
    if (isConstant) {
        return plain(0);
    }
    return isQuantized ? interpolateQuantized<uint32_t, keys::VectorRange>(storage, at)
                       : math::lerp(plain(at.before), plain(at.after), at.fraction);
}

float sampleUniformScale(Entry const& entry, FramePosition const& at) {
    if (entry.has(Entry::ConstantScale)) {
        return keyAt<float>(entry.scale, 0);
    }
    return entry.has(Entry::Quantized) ? interpolateQuantized<uint8_t, keys::ScalarRange>(entry.scale, at)
                                       : math::lerp(keyAt<float>(entry.scale, at.before),
                                                    keyAt<float>(entry.scale, at.after), at.fraction);
}

Quaternion sampleRotation(Entry const& entry, FramePosition const& at) {
    auto const key = [&entry](uint32_t frame) {
        return entry.has(Entry::Quantized) ? keyAt<keys::PackedRotation>(entry.rotation, frame).decode()
                                           : keyAt<Quaternion>(entry.rotation, frame);
    };
    // A constant doesn't pass through `nlerp`, which normalises its result, so it is normalised
    // here.
    return entry.has(Entry::ConstantRotation) ? normalized(key(0))
                                              : nlerp(key(at.before), key(at.after), at.fraction);
}

// Checking `after` covers both frames, as `before` is never greater. The key count matters unless
// all three channels are constant: with 10 keys, needing frame 10 unsets the bone.
bool hasKeys(Entry const& entry, FramePosition const& at) {
    return entry.translation && entry.rotation && entry.scale &&
           (at.after < entry.keyCount || entry.isConstant());
}

void sampleBone(Entry const& entry, FramePosition const& at, Bone& bone) {
    if (!hasKeys(entry, at)) {
        return bone.setUnset();
    }
    bool const isQuantized = entry.has(Entry::Quantized);
    bone.translation =
        sampleVector(entry.translation, entry.has(Entry::ConstantTranslation), isQuantized, at);
    bone.rotation = sampleRotation(entry, at);
    if (entry.has(Entry::UniformScale)) {
        float const scale = sampleUniformScale(entry, at);
        bone.scale = {scale, scale, scale};
    } else {
        bone.scale = sampleVector(entry.scale, entry.has(Entry::ConstantScale), isQuantized, at);
    }
}

// Extras have no constant form: a single value serves frame 0 only, and later frames come out
// unset.
float sampleExtra(ClipUniform::CustomEntry const& entry, FramePosition const& at) {
    if (!entry.values || at.after >= entry.valueCount) {
        return unset;
    }
    return math::lerp(entry.values[at.before], entry.values[at.after], at.fraction);
}

void sampleRootTrack(ClipUniform const& clip, SampleRequest const& request, Pose& pose) {
    if (!clip.rootTrack || clip.frameCount == 0) {
        return request.clearRoot(pose);
    }
    auto const key = [&clip](uint32_t frame) { return clip.rootTrack[frame].position.decode(); };
    request.sampleRoot(pose, key(clip.frameCount - 1) - key(0), [&](float time) {
        FramePosition const at = framePosition(clip, time);
        return math::lerp(key(at.before), key(at.after), at.fraction);
    });
}

} // namespace

void sampleClipUniform(SampleRequest const& request, Pose& pose) {
    auto const& clip = static_cast<ClipUniform const&>(*request.clip);
    FramePosition const at = framePosition(clip, request.time);
    sampleRootTrack(clip, request, pose);
    request.sampleChannels(
        pose, [&](uint32_t entry, Bone& bone) { sampleBone(clip.entries[entry], at, bone); },
        [&](uint32_t entry) { return sampleExtra(clip.customEntries[entry], at); });
}

} // namespace anim

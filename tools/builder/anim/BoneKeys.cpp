/*
 * Turns the sampled frames of a bone into the compact key arrays of a clip entry, and a matrix
 * into translation, rotation and scale. `setBoneKeys` first decides how many frames and lanes a
 * channel needs and records that in the entry's flags, then passes what is left to the encoders.
 * Translations and scales go through lanes and a range per lane, while rotations are packed one
 * component at a time. The flags and the bytes must agree, since the flags are what tell the
 * layouts apart.
 */
#include "tools/builder/anim/BoneKeys.h"

#include "cstl/ByteWriter.h"
#include "cstl/Saturate.h"
#include "tools/builder/Image.h"

namespace builder {
namespace {

using anim::Bone;
using anim::Quaternion;
using anim::keys::PackedRotation;
using math::Vector3;
using Entry = anim::ClipUniform::Entry;

/// The numbers of one channel: a list of keys for each lane.
using Lanes = std::vector<std::vector<float>>;

uint32_t nearestStep(float fraction, uint32_t steps) {
    return std::min(cstl::saturate<uint32_t>(std::round(fraction * static_cast<float>(steps))), steps - 1);
}

Lanes lanesOf(std::span<Bone const> frames, Vector3 Bone::*channel) {
    Lanes lanes(3);
    for (Bone const& frame : frames) {
        lanes[0].push_back((frame.*channel).x);
        lanes[1].push_back((frame.*channel).y);
        lanes[2].push_back((frame.*channel).z);
    }
    return lanes;
}

template <class T>
bool isConstant(std::span<Bone const> frames, T Bone::*channel) {
    return std::ranges::all_of(frames,
                               [&](Bone const& frame) { return frame.*channel == frames[0].*channel; });
}

// Interleaved by frame: x, y and z of the first frame, then those of the second.
void writePlain(cstl::ByteWriter& writer, Lanes const& lanes) {
    for (size_t frame = 0; frame < lanes[0].size(); ++frame) {
        for (auto const& lane : lanes) {
            writer.write(lane[frame]);
        }
    }
}

/// The bases, the extents, and then a `Key` for each frame with the first lane in its highest digit.
template <class Key>
void writeQuantized(cstl::ByteWriter& writer, Lanes const& lanes, uint32_t steps) {
    std::vector<Key> packed(lanes[0].size());
    // The bases are written during the loop, so the extents have to wait here until all lanes are
    // done.
    std::vector<float> extents;
    for (auto const& lane : lanes) {
        auto const [lowest, highest] = std::ranges::minmax(lane);
        // The highest step falls one short of the extent.
        float const extent = (highest - lowest) * static_cast<float>(steps) / static_cast<float>(steps - 1);
        // A lane from 2 to 5 with 4 steps has the extent 3 * 4 / 3 = 4, so 5 becomes step (5 - 2)
        // / 4 * 4 = 3, the last one. A lane that never changes has no extent; it takes step 0 and
        // avoids a division by zero.
        for (size_t frame = 0; frame < lane.size(); ++frame) {
            uint32_t const step = extent > 0 ? nearestStep((lane[frame] - lowest) / extent, steps) : 0;
            // Appends a digit in base `steps`: with 4 steps, the digits 1, 2 and 3 give (1 * 4 +
            // 2) * 4 + 3 = 27. `steps` to the power of the lane count must fit in `Key`.
            packed[frame] = static_cast<Key>(packed[frame] * steps + step);
        }
        writer.write(lowest);
        extents.push_back(extent);
    }
    writer.writeBytes(std::as_bytes(std::span(extents))).writeBytes(std::as_bytes(std::span(packed)));
}

/// For a translation or a scale, of one frame when it is constant.
Bytes encodeLanes(Lanes const& lanes, bool isQuantized) {
    Bytes bytes;
    cstl::ByteWriter writer(bytes);
    // A single frame stays plain even in a quantized clip, because bases and extents alone would
    // take more room: 24 bytes for three lanes, against 12 for the numbers.
    if (!isQuantized || lanes[0].size() == 1) {
        writePlain(writer, lanes);
    } else if (lanes.size() == 1) {
        writeQuantized<uint8_t>(writer, lanes, anim::keys::ScalarRange::steps);
    } else {
        writeQuantized<uint32_t>(writer, lanes, anim::keys::VectorRange::steps);
    }
    return bytes;
}

// The square root spends more of the steps on small components. A component of 0.5 gives
// sqrt(0.25) = 0.5 of the steps; squaring and doubling that fraction brings back 0.5. The sign bit
// must lie above the largest step.
uint8_t packComponent(float component) {
    uint32_t const root = nearestStep(std::sqrt(std::abs(component) / 2), PackedRotation::steps);
    return static_cast<uint8_t>(component < 0 ? root | PackedRotation::signBit : root);
}

// Stores w first. Unlike the other channels, a constant rotation is quantized too, since its
// components need no range beside them.
Bytes encodeRotations(std::span<Bone const> frames, bool isQuantized) {
    Bytes bytes;
    cstl::ByteWriter writer(bytes);
    for (Bone const& frame : frames) {
        auto const [w, x, y, z] = frame.rotation;
        for (float const component : {w, x, y, z}) {
            isQuantized ? writer.write(packComponent(component)) : writer.write(component);
        }
    }
    return bytes;
}

/// From the rows of a rotation matrix.
Quaternion toQuaternion(Vector3 const& x, Vector3 const& y, Vector3 const& z) {
    // Each is the rotation times one of its own components; the longest has lost the least precision.
    Quaternion const multiples[] = {{1 + x.x + y.y + z.z, y.z - z.y, z.x - x.z, x.y - y.x},
                                    {y.z - z.y, 1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z},
                                    {z.x - x.z, x.y + y.x, 1 - x.x + y.y - z.z, y.z + z.y},
                                    {x.y - y.x, z.x + x.z, y.z + z.y, 1 - x.x - y.y + z.z}};
    // For no rotation the first candidate is (4, 0, 0, 0). For a half turn about x it is all zeros
    // and could not be normalized, but the second is then (0, 4, 0, 0) and is chosen.
    return normalized(std::ranges::max(multiples, {}, [](Quaternion const& q) { return dot(q, q); }));
}

} // namespace

void setBoneKeys(Image& image, Entry& entry, std::span<Bone const> frames, bool isQuantized) {
    if (frames.empty() || frames.size() > std::numeric_limits<uint16_t>::max()) {
        fail("a clip has no frames, or too many");
    }
    // Counts the frames of the clip, even where a constant channel stores just one; its flag tells
    // the difference. The limit checked above is that of this 16-bit field.
    entry.keyCount = static_cast<uint16_t>(frames.size());
    entry.flags = isQuantized ? Entry::Quantized : 0;
    // Sets the flag and shortens the frames together, so that one cannot be changed without the
    // other.
    auto const framesToStore = [&](auto channel, Entry::Flags constantFlag) {
        if (isConstant(frames, channel)) {
            entry.flags |= constantFlag;
        }
        return entry.has(constantFlag) ? frames.first(1) : frames;
    };

    Lanes const translations =
        lanesOf(framesToStore(&Bone::translation, Entry::ConstantTranslation), &Bone::translation);
    Lanes scales = lanesOf(framesToStore(&Bone::scale, Entry::ConstantScale), &Bone::scale);
    // Compares whole lanes, so the scale must be uniform in all stored frames. One that grows
    // evenly from 1 to 2 still needs just one lane.
    if (scales[0] == scales[1] && scales[0] == scales[2]) {
        entry.flags |= Entry::UniformScale;
        scales.resize(1);
    }
    image.setArray(entry.translation, encodeLanes(translations, isQuantized), alignof(float));
    image.setArray(entry.scale, encodeLanes(scales, isQuantized), alignof(float));
    image.setArray(entry.rotation,
                   encodeRotations(framesToStore(&Bone::rotation, Entry::ConstantRotation), isQuantized),
                   alignof(float));
}

Bone toBone(math::Matrix43 const& matrix) {
    auto const& [x, y, z, translation] = matrix.rows;
    // A rotation cannot mirror, so a left-handed matrix has its x axis flipped and the flip moved
    // into the x scale. Rows of length 2, 3 and 4 along x, y and -z give the scale (-2, 3, 4) and
    // a half turn about y.
    float const mirror = math::dot(math::cross(x, y), z) < 0 ? -1 : 1;
    return {translation,
            toQuaternion(math::normalized(x) * mirror, math::normalized(y), math::normalized(z)),
            {math::length(x) * mirror, math::length(y), math::length(z)}};
}

} // namespace builder

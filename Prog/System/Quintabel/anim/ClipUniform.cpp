/*
 * Builds, relocates and frees clips with one key per frame. `Entry::channels` turns the flags and
 * the key count into the size of each channel; the image constructor relocates by it, and the
 * destructor learns from it which arrays to free. The flags must therefore agree with the storage
 * whenever either of them runs.
 */
#include "anim/ClipUniform.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::ClipUniform);
DATACOMPILE_REGISTER(anim::ClipUniform::Entry);
DATACOMPILE_REGISTER(anim::ClipUniform::CustomEntry);

namespace anim {
namespace {

/// For an array that may be missing whatever its count says.
template <class T>
void relocateOptionalArray(datacompile::Input& in, T*& field, size_t const count) {
    if (field) {
        in.relocateArray(field, count);
    }
}

/// A constant is never quantised against a range.
template <class Plain, class Range, class Key>
size_t rangedChannelSize(bool isConstant, bool isQuantized, size_t keyCount) {
    if (isConstant) {
        return sizeof(Plain);
    }
    // The range is stored once, in front of the keys: 30 quantised translation keys of 4 bytes
    // take 120 bytes plus the range.
    return isQuantized ? sizeof(Range) + keyCount * sizeof(Key) : keyCount * sizeof(Plain);
}

} // namespace

ClipUniform::Entry::Entry()
    : flags(0), reserved(0), keyCount(0), translation(nullptr), rotation(nullptr), scale(nullptr) {}

// No member is initialised here: flags, key count and pointers must already be in place, since
// `channels` works from them. Each `storage` refers to the entry's own pointer, so relocating it
// updates the entry.
ClipUniform::Entry::Entry(datacompile::Input& in) {
    for (Channel const& channel : channels()) {
        relocateOptionalArray(in, channel.storage, channel.size);
    }
    in.record(this);
}

ClipUniform::Entry::~Entry() {
    for (Channel const& channel : channels()) {
        // Channels that vary are the entry's own, even when its constants are pooled.
        if (!channel.isConstant || !has(PooledConstants)) {
            delete[] channel.storage;
        }
    }
}

std::array<ClipUniform::Entry::Channel, 3> ClipUniform::Entry::channels() {
    auto* const vectorSize = rangedChannelSize<keys::PlainVector, keys::VectorRange, uint32_t>;
    auto* const scaleSize =
        has(UniformScale) ? rangedChannelSize<float, keys::ScalarRange, uint8_t> : vectorSize;
    // Rotations have no range, and a constant one stays packed in a quantised entry, unlike a
    // constant translation or scale, which is plain.
    size_t const rotationKeySize = has(Quantized) ? sizeof(keys::PackedRotation) : sizeof(Quaternion);
    return {{
        {translation, vectorSize(has(ConstantTranslation), has(Quantized), keyCount),
         has(ConstantTranslation)},
        {rotation, rotationKeySize * (has(ConstantRotation) ? 1 : keyCount), has(ConstantRotation)},
        {scale, scaleSize(has(ConstantScale), has(Quantized), keyCount), has(ConstantScale)},
    }};
}

ClipUniform::CustomEntry::CustomEntry() : valueCount(0), name(nullptr), values(nullptr) {}

ClipUniform::CustomEntry::CustomEntry(datacompile::Input& in) {
    in.relocateString(name);
    relocateOptionalArray(in, values, valueCount);
    in.record(this);
}

ClipUniform::CustomEntry::~CustomEntry() {
    delete[] name;
    delete[] values;
}

ClipUniform::ClipUniform(float seconds, uint32_t bones, uint32_t extras, uint32_t frames,
                         float framesPerSecond)
    : Clip(Kind::Uniform, seconds, bones, extras),
      entries(new Entry[bones]),
      frameCount(frames),
      frameRate(framesPerSecond),
      customEntries(new CustomEntry[extras]),
      rootTrack(nullptr) {}

ClipUniform::ClipUniform(datacompile::Input& in) : Clip(in) {
    in.relocateArray(entries, boneCount);
    in.relocateArray(customEntries, extraCount);
    relocateOptionalArray(in, rootTrack, frameCount);
    in.record(this);
}

ClipUniform::~ClipUniform() {
    // Deleting the two entry arrays runs the destructor of each element, which frees its keys or
    // its name and values.
    delete[] entries;
    delete[] customEntries;
    delete[] rootTrack;
}

} // namespace anim

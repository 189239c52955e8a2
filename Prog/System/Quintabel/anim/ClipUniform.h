#pragma once

#include "anim/Clip.h"
#include "anim/KeyFormats.h"

namespace anim {

struct Pose;
struct SampleRequest;

/// A clip with one key for each frame, at a fixed rate: the kind that images hold. One that is built in
/// memory owns all it points to, which comes from `new[]`.
class ClipUniform final : public Clip {
public:
    /// The keys of one bone. It comes out unset when a channel is missing.
    struct Entry {
        enum Flags : uint8_t {
            /// The constant channels lie in the clip set's pool, and are not the entry's own.
            PooledConstants = 0x04,
            Quantized = 0x08,
            /// One number serves all three axes.
            UniformScale = 0x10,
            ConstantScale = 0x20,
            ConstantRotation = 0x40,
            ConstantTranslation = 0x80
        };

        /// One of the three, for code that treats them alike.
        struct Channel {
            std::byte const*& storage;
            size_t size;
            bool isConstant;
        };

        Entry();
        explicit Entry(datacompile::Input& in);
        Entry(Entry const&) = delete;
        Entry& operator=(Entry const&) = delete;
        ~Entry();

        bool has(Flags flag) const { return (flags & flag) != 0; }
        bool isConstant() const {
            return has(ConstantTranslation) && has(ConstantRotation) && has(ConstantScale);
        }
        /// Translation, rotation and scale, sized by the flags and the key count.
        std::array<Channel, 3> channels();

        uint8_t flags;
        uint8_t reserved;
        /// Of each channel that is not constant.
        uint16_t keyCount;
        std::byte const* translation;
        std::byte const* rotation;
        std::byte const* scale;
    };

    /// One extra channel.
    struct CustomEntry {
        CustomEntry();
        explicit CustomEntry(datacompile::Input& in);
        CustomEntry(CustomEntry const&) = delete;
        CustomEntry& operator=(CustomEntry const&) = delete;
        ~CustomEntry();

        uint32_t valueCount;
        char const* name;
        /// Null when the channel has no data.
        float const* values;
    };

    struct RootKey {
        keys::PlainVector position;
        float unused;
    };

    /// With blank entries, for the caller to fill in.
    ClipUniform(float seconds, uint32_t bones, uint32_t extras, uint32_t frames, float framesPerSecond);
    explicit ClipUniform(datacompile::Input& in);
    ~ClipUniform() override;

    Entry* entries;
    uint32_t frameCount;
    float frameRate;
    CustomEntry* customEntries;
    /// One key for each frame; null without root motion.
    RootKey const* rootTrack;
};

IMAGE_LAYOUT(ClipUniform, 52, (entries, 32), (frameCount, 36), (frameRate, 40), (customEntries, 44),
             (rootTrack, 48));
IMAGE_LAYOUT(ClipUniform::Entry, 16, (keyCount, 2), (translation, 4), (rotation, 8), (scale, 12));
IMAGE_LAYOUT(ClipUniform::CustomEntry, 12, (valueCount, 0), (name, 4), (values, 8));

/// Writes every channel of `pose`; those that the clip has no data for become unset.
void sampleClipUniform(SampleRequest const& request, Pose& pose);

} // namespace anim

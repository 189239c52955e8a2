#pragma once

#include "cstl/ArrayRuntime.h"
#include "cstl/ByteReader.h"
#include "cstl/Pointer.h"
#include "cstl/StringDC.h"
#include "sound2/streamer/StreamerResource.h"

namespace sound2 {

/// One playable sound: where its bytes lie in the chunks file, and what they are.
struct SoundData : StreamerResource {
    /// Any other kind is played as if it were 16-bit samples, for want of a decoder.
    enum Compression : uint8_t { RawPcm, OggVorbis };

    explicit SoundData(datacompile::Input& in) : StreamerResource(in), soundName(in) { in.record(this); }
    virtual ~SoundData() = default;

    /// The size of a sample as a voice gets it.
    virtual uint32_t playedBits() const { return 16; }

    /// What a decoder must be given before the chunks.
    virtual cstl::Bytes leadingBytes() const { return {}; }

    uint32_t channels; ///< only the low byte counts
    uint32_t sampleRate;
    cstl::StringDC<char> soundName;
    Compression compression;
    uint8_t padding[3];
};

IMAGE_LAYOUT(SoundData, 60, (start, 12), (channels, 40), (soundName, 48), (compression, 56));

struct SoundDataWAV final : SoundData {
    explicit SoundDataWAV(datacompile::Input& in) : SoundData(in) { in.record(this); }
    uint32_t playedBits() const override { return compression == RawPcm ? bitsPerSample : 16; }

    uint32_t bitsPerSample;
    uint32_t reserved;
};

IMAGE_LAYOUT(SoundDataWAV, 68, (bitsPerSample, 60));

struct SoundDataOgg final : SoundData {
    explicit SoundDataOgg(datacompile::Input& in) : SoundData(in) { in.record(this); }
    cstl::Bytes leadingBytes() const override { return oggHeaderSize != 0 ? oggHeader : cstl::Bytes(); }

    /// 0 when the whole stream lies in the chunks; otherwise they continue where `oggHeader` ends.
    uint32_t oggHeaderSize;
    std::byte oggHeader[4096];
};

IMAGE_LAYOUT(SoundDataOgg, 4160, (oggHeaderSize, 60), (oggHeader, 64));

struct SoundDataAtrac final : SoundData {
    explicit SoundDataAtrac(datacompile::Input& in) : SoundData(in) { in.record(this); }

    uint32_t reserved;
};

IMAGE_LAYOUT(SoundDataAtrac, 64);

/// The root of the headers file: every sound of the bank, by the index that nodes name it by.
struct SoundHeaders final {
    explicit SoundHeaders(datacompile::Input& in) : sounds(in) { in.record(this); }
    virtual ~SoundHeaders() = default;

    bool _Validator() const;

    /// Makes this the current table and preloads its sounds. The streamer must be running.
    void install();
    void uninstall();

    uint64_t chunksFileSizeNeeded() const;

    /// The installed table; empty while there is none.
    static inline std::span<cstl::Pointer<SoundData> const> s_headers;

    cstl::ArrayRuntime<cstl::Pointer<SoundData>> sounds;
};

IMAGE_LAYOUT(SoundHeaders, 12, (sounds, 4));

} // namespace sound2

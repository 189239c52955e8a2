/*
 * Compares the engine's Ogg decoder, fed chunk by chunk, with Tremor reading the same stream
 * through its file interface. Both take their input from stream, which encodes a synthetic sound
 * on the first call and keeps it for later ones.
 */
#include "sound2/core/SoundDataOggDecoder.h"
#include "sound2/streamer/StreamerResource.h"
#include "tools/builder/sound/Samples.h"

#include <benchmark/benchmark.h>
#include <tremor/ivorbisfile.h>

namespace {

builder::Bytes& stream() {
    static builder::Bytes bytes = encodeOgg(builder::synthesise(
        10, [](double t) { return 0.3 * builder::sine(200 + 400 * t, t) + 0.2 * builder::sine(330, t); }));
    return bytes;
}

void oggDecodeInChunks(benchmark::State& state) {
    std::span<std::byte const> const bytes = stream();
    sound2::SoundDataOggDecoder decoder;
    std::vector<int16_t> room(250000);
    for (auto _ : state) {
        decoder.beginStream();
        for (size_t offset = 0; offset < bytes.size(); offset += sound2::streamChunkSize) {
            // The last chunk is only as long as what is left of the stream.
            size_t const size = std::min<size_t>(sound2::streamChunkSize, bytes.size() - offset);
            benchmark::DoNotOptimize(decoder.decode(bytes.subspan(offset, size), room));
        }
    }
}

void oggDecodeBaselineTremor(benchmark::State& state) {
    builder::Bytes& bytes = stream();
    char pcm[8192];
    for (auto _ : state) {
        OggVorbis_File file;
        // fmemopen lets Tremor read the bytes from memory as a file. ov_clear closes that file as
        // well.
        ov_open(fmemopen(bytes.data(), bytes.size(), "rb"), &file, nullptr, 0);
        int section;
        // ov_read gives 0 at the end and a negative value on an error, and either ends the loop.
        while (ov_read(&file, pcm, sizeof(pcm), &section) > 0) {
        }
        ov_clear(&file);
    }
}

BENCHMARK(oggDecodeInChunks)->Unit(benchmark::kMillisecond);
BENCHMARK(oggDecodeBaselineTremor)->Unit(benchmark::kMillisecond);

} // namespace

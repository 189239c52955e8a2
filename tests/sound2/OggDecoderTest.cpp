/*
 * Checks the Ogg decoder against the oggdec program and with streams that are split, chained or
 * damaged. Each test encodes a synthetic sound and feeds it to the decoder in pieces, gathering
 * samples until both the input and the decoder's pending output are used up. Starting a stream has
 * to clear what the one before left, since a decoder is used again for further passes and after a
 * failure.
 */
#include "sound2/core/SoundDataOggDecoder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/temp_folder/TempFolder.h"
#include "tools/builder/sound/Samples.h"

#include <gtest/gtest.h>

#include <cstring>

namespace sound2 {
namespace {

using Pcm = std::vector<int16_t>;

// Moves on by the whole piece after each call, so decode() has to take in all it is given. Once
// the input has run out, empty pieces fetch what is still pending.
Pcm decodeInPieces(SoundDataOggDecoder& decoder, std::span<std::byte const> stream, size_t pieceSize) {
    Pcm pcm;
    Pcm room(50000);
    decoder.beginStream();
    while (!stream.empty() || decoder.hasPendingSamples()) {
        size_t const size = std::min(pieceSize, stream.size());
        size_t const sampleCount = decoder.decode(stream.first(size), room);
        pcm.insert(pcm.end(), room.begin(), room.begin() + sampleCount);
        stream = stream.subspan(size);
    }
    return pcm;
}

Pcm decodeWithOggdec(builder::Bytes const& stream) {
    support::TempFolder const folder;
    std::string const command =
        "oggdec --quiet --raw -o " + folder.path("out") + " " + folder.write("in", stream);
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::string const bytes = folder.read("out");
    Pcm pcm(bytes.size() / sizeof(int16_t));
    std::memcpy(pcm.data(), bytes.data(), bytes.size());
    return pcm;
}

TEST(OggDecoder, MatchesOggdecInEveryPassHoweverTheStreamIsSplit) {
    // As stereo, this is more than the output buffer holds.
    builder::Samples samples =
        builder::synthesise(6, [](double t) { return 0.6 * builder::sine(200 + 90 * t, t); });
    samples.channels = 2;
    // Halves and inverts the first channel, so that swapped or merged channels can't match.
    for (size_t index = 0; index < samples.values.size(); index += 2) {
        samples.values[index] /= -2;
    }
    builder::Bytes const stream = encodeOgg(samples);
    Pcm const expected = decodeWithOggdec(stream);
    ASSERT_EQ(expected.size(), samples.values.size());

    support::LogCapture log;
    SoundDataOggDecoder decoder;
    for (size_t pieceSize : {size_t{100}, size_t{8192}, stream.size()}) {
        Pcm const actual = decodeInPieces(decoder, stream, pieceSize);
        EXPECT_TRUE(std::ranges::equal(actual, expected, [](int a, int b) { return std::abs(a - b) <= 4; }))
            << pieceSize;
    }
    // The warning proves that the buffer did fill up, and the comparisons above that no sample was
    // lost by it.
    EXPECT_TRUE(log.contains("static buffer is full"));
}

TEST(OggDecoder, GoesOnIntoAStreamThatFollows) {
    builder::Samples const samples = builder::tone(440, 0.5, 0.5);
    builder::Bytes chain = encodeOgg(samples);
    std::ranges::copy(encodeOgg(samples, builder::defaultOggQuality, /*serial=*/2),
                      std::back_inserter(chain));

    support::LogCapture log;
    SoundDataOggDecoder decoder;
    // The two overlap by up to a block.
    EXPECT_NEAR(decodeInPieces(decoder, chain, 1000).size(), 2 * samples.values.size(), 2048);
    EXPECT_EQ(log.text(), "");
}

TEST(OggDecoder, GivesNothingForBadHeadersAndRecoversWithTheNextStream) {
    builder::Bytes const sound = encodeOgg(builder::tone(440, 0.5, 0.2));
    builder::Bytes damaged = sound;
    // The first page holds only the first header. Its checksum is mended, so that the decoder gets to see it.
    constexpr long pageHeaderSize = 28, firstHeaderSize = 30;
    // Overwrites the "v" of "vorbis", which follows the packet's type byte.
    damaged[pageHeaderSize + 1] = std::byte{'x'};
    auto* const bytes = reinterpret_cast<unsigned char*>(damaged.data());
    ogg_page page{bytes, pageHeaderSize, bytes + pageHeaderSize, firstHeaderSize};
    ogg_page_checksum_set(&page);

    support::LogCapture log;
    SoundDataOggDecoder decoder;
    EXPECT_EQ(decodeInPieces(decoder, damaged, 1000), Pcm());
    EXPECT_TRUE(decoder.hasFailed());
    EXPECT_EQ(log.texts(), std::vector<std::string>{"Reading ogg headers FAILED"});

    // The first page takes 28 + 30 = 58 bytes, so a cut at 100 leaves out the first header.
    EXPECT_EQ(decodeInPieces(decoder, std::span(sound).subspan(100), 1000), Pcm());
    // 0.2 s at 44100 samples a second make 8820, so the failures before have cost this stream
    // nothing.
    EXPECT_EQ(decodeInPieces(decoder, sound, 1000).size(), 8820u);
}

} // namespace
} // namespace sound2

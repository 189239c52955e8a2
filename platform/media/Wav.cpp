/*
 * Reads PCM WAV files into a `Sound` and writes recordings as 16-bit WAV. The reader walks from
 * chunk to chunk, remembers the format and decodes at the first data chunk. The writer puts the
 * header down again after each block, so that its sizes match the samples so far. Headers are
 * copied as they lie in memory, which relies on a little-endian machine.
 */
#include "platform/media/Wav.h"

#include "platform/base/Log.h"
#include "platform/io/Paths.h"

#include <cerrno>
#include <cstring>

namespace platform {
namespace {

constexpr std::uint16_t pcmTag = 1;
constexpr std::uint16_t extensibleTag = 0xFFFE;
constexpr std::uint32_t maxSampleRate = 768000;
// Leaves the header's 32-bit sizes room for the block that crosses this limit.
constexpr std::uint32_t maxDataSize = 0x7FFF0000;

struct ChunkHeader {
    char id[4];
    std::uint32_t size;
};

struct Format {
    std::uint16_t tag;
    std::uint16_t channelCount;
    std::uint32_t sampleRate;
    std::uint32_t bytesPerSecond;
    std::uint16_t bytesPerFrame;
    std::uint16_t bitsPerSample;
};

struct FileHeader {
    ChunkHeader riff;
    char wave[4];
    ChunkHeader formatChunk;
    Format format;
    ChunkHeader dataChunk;
};
// Padding between the fields would shift what is read and written.
static_assert(sizeof(FileHeader) == 44);

std::optional<Sound> decode(Format const& format, std::string_view data) {
    bool const isPcm = format.tag == pcmTag || format.tag == extensibleTag;
    if (!isPcm || format.channelCount == 0 || format.sampleRate == 0 || format.sampleRate > maxSampleRate) {
        return std::nullopt;
    }
    Sound sound{static_cast<int>(format.sampleRate), format.channelCount, {}};
    if (format.bitsPerSample == 16) {
        // The division drops an odd byte at the end.
        sound.samples.resize(data.size() / sizeof(std::int16_t));
        data.copy(reinterpret_cast<char*>(sound.samples.data()), sound.samples.size() * sizeof(std::int16_t));
    } else if (format.bitsPerSample == 8) {
        for (unsigned char const byte : data) {
            // 8-bit samples are unsigned with silence at 128: 0 becomes -32768, 128 becomes 0 and
            // 255 becomes 32512.
            sound.samples.push_back(static_cast<std::int16_t>((byte - 128) * 256));
        }
    } else {
        return std::nullopt;
    }
    return sound;
}

} // namespace

std::optional<Sound> readWav(std::string const& path) {
    std::string const file = readWholeFile(path).value_or("");
    std::string_view rest = file;
    if (rest.size() < sizeof(FileHeader) || !rest.starts_with("RIFF") || rest.substr(8, 4) != "WAVE") {
        return std::nullopt;
    }
    rest.remove_prefix(offsetof(FileHeader, formatChunk));

    // Stays zero when no format chunk precedes the data, and `decode` then refuses it.
    Format format{};
    while (rest.size() >= sizeof(ChunkHeader)) {
        ChunkHeader chunk;
        std::memcpy(&chunk, rest.data(), sizeof chunk);
        // `substr` stops at the end of the file, so a data chunk that claims more yields what is
        // there.
        std::string_view const body = rest.substr(sizeof chunk, chunk.size);
        if (rest.starts_with("data")) {
            return decode(format, body);
        }
        if (rest.starts_with("fmt ") && body.size() >= sizeof format) {
            std::memcpy(&format, body.data(), sizeof format);
        }
        // Chunks are padded to an even length: a body of 5 bytes moves on by 8 + 5 + 1 = 14. The
        // minimum covers a last chunk without its padding.
        rest.remove_prefix(std::min(rest.size(), sizeof chunk + body.size() + body.size() % 2));
    }
    return std::nullopt;
}

bool WavWriter::open(std::string const& path, int sampleRate, int channelCount) {
    _sampleRate = sampleRate;
    _channelCount = channelCount;
    _dataSize = 0;
    _file.reset(std::fopen(path.c_str(), "wbe"));
    if (!_file || !_writeHeader()) {
        log(logTag, "cannot write %s: %s", path.c_str(), std::strerror(errno));
        _file.reset();
    }
    return _file != nullptr;
}

void WavWriter::write(std::span<std::int16_t const> samples) {
    if (!_file) {
        return;
    }
    // Counts the bytes accepted, so a short write does not make the header claim more.
    _dataSize +=
        static_cast<std::uint32_t>(std::fwrite(samples.data(), 1, samples.size_bytes(), _file.get()));
    if (!_writeHeader() || _dataSize > maxDataSize) {
        log(logTag, "there is no room for more of the recording, so it ends here");
        // Without a file, later calls do nothing.
        _file.reset();
    }
}

bool WavWriter::_writeHeader() {
    auto const bytesPerFrame = static_cast<std::uint16_t>(_channelCount * sizeof(std::int16_t));
    auto const rate = static_cast<std::uint32_t>(_sampleRate);
    constexpr std::uint32_t restOfHeader = sizeof(FileHeader) - sizeof(ChunkHeader);
    // The RIFF size leaves out its own 8 bytes: 1764 bytes of data give 36 + 1764 = 1800.
    FileHeader const header{
        {{'R', 'I', 'F', 'F'}, restOfHeader + _dataSize},
        {'W', 'A', 'V', 'E'},
        {{'f', 'm', 't', ' '}, sizeof(Format)},
        {pcmTag, static_cast<std::uint16_t>(_channelCount), rate, rate * bytesPerFrame, bytesPerFrame, 16},
        {{'d', 'a', 't', 'a'}, _dataSize}};
    std::FILE* const file = _file.get();
    // The last seek returns to the end, where the next samples belong.
    return std::fseek(file, 0, SEEK_SET) == 0 && std::fwrite(&header, sizeof header, 1, file) == 1 &&
           std::fseek(file, 0, SEEK_END) == 0;
}

} // namespace platform

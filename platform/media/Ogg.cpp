#include "platform/media/Ogg.h"

#include <array>
#include <tremor/ivorbisfile.h>

namespace platform {
namespace {

std::optional<Sound> decode(OggVorbis_File& stream) {
    vorbis_info const& info = *ov_info(&stream, -1);
    Sound sound{static_cast<int>(info.rate), info.channels, {}};
    std::array<std::int16_t, 4096> block;
    int link = 0;
    long size = 0;
    // A chained file may change its format with each link, so only the first one is played.
    while ((size = ov_read(&stream, reinterpret_cast<char*>(block.data()), sizeof block, &link)) > 0 &&
           link == 0) {
        sound.samples.insert(sound.samples.end(), block.data(), block.data() + size / sizeof block[0]);
    }
    if (size < 0 || sound.samples.empty() || sound.sampleRate <= 0) {
        return std::nullopt;
    }
    return sound;
}

} // namespace

std::optional<Sound> readOgg(std::string const& path) {
    std::FILE* const file = std::fopen(path.c_str(), "rbe");
    if (!file) {
        return std::nullopt;
    }
    OggVorbis_File stream;
    if (ov_open(file, &stream, nullptr, 0) != 0) {
        std::fclose(file);
        return std::nullopt;
    }
    std::optional<Sound> sound = decode(stream);
    ov_clear(&stream); // Closes the file too.
    return sound;
}

} // namespace platform

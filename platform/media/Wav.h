#pragma once

#include "platform/media/Sound.h"

#include <cstdio>
#include <memory>
#include <optional>
#include <span>
#include <string>

namespace platform {

/// Reads a WAV file of 8-bit or 16-bit PCM, also one that is cut short or still being written.
std::optional<Sound> readWav(std::string const& path);

/// Writes a WAV file of 16-bit PCM that is complete after every call.
class WavWriter {
public:
    /// Logs why it fails.
    bool open(std::string const& path, int sampleRate, int channelCount);
    /// Does nothing unless the file is open. A full file or disk ends the recording, which is logged.
    void write(std::span<std::int16_t const> samples);

private:
    bool _writeHeader();

    std::unique_ptr<std::FILE, int (*)(std::FILE*)> _file{nullptr, std::fclose};
    int _sampleRate = 0;
    int _channelCount = 0;
    std::uint32_t _dataSize = 0;
};

} // namespace platform

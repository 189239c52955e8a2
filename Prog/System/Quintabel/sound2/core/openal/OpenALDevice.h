#pragma once

#include "ovs/LogMute.h"
#include "sound2/core/openal/SoundInstanceOAL.h"

#include <AL/alc.h>

#include <optional>

namespace sound2 {

/// The system's default OpenAL device. OpenAL mixes the voices; only their gain and pitch are set.
class OpenALDevice final : public PlatformDevice {
public:
    bool init() override;
    bool isInitialized() const override { return _context != nullptr; }
    /// Ends all voices when the system has taken the device away, and opens it again once it is back.
    void update() override;
    void term() override;
    void suspend() override;
    void resume() override;
    SoundInstance* createInstance(SoundData& header, SoundInstanceParams const& params) override;

    /// For a voice that has ended.
    void releaseInstance(SoundInstanceOAL& voice, ALuint source);

private:
    void _search();

    ALCcontext* _context = nullptr;
    /// While the device is lost.
    std::optional<uint64_t> _nextSearch;
    ovs::LogRounds _searchLog;
    SourceProvider _sourceProvider;
    cstl::VectorFixArray<SoundInstanceOAL, kMaxVoices> _voices;
    cstl::VectorFixArray<SoundInstanceOAL*, kMaxVoices> _freeVoices;
};

} // namespace sound2

#pragma once

#include "platform/base/String.h"

#include <memory>

namespace platform {
class AudioOutput;
struct Sound;
} // namespace platform

namespace Tizen::Media {

enum class PlayerState {
    Initialized = 0,
    Opened = 2,
    EndOfClip = 3,
    Stopped = 4,
    Paused = 5,
    Playing = 6,
    Closed = 7
};

class IPlayerEventListener {
public:
    virtual ~IPlayerEventListener() = default;

    virtual void OnPlayerEndOfClip() {}
};

/// Plays one Ogg Vorbis file, which it decodes as a whole when it opens it. UI thread only.
/// A call that the state does not allow answers `InvalidState`.
class Player {
public:
    static constexpr int MaxVolume = 100;

    Player() = default;
    Player(Player const&) = delete;
    Player& operator=(Player const&) = delete;
    ~Player();

    result Construct(IPlayerEventListener& listener);

    /// Needs a closed player. A file that cannot be played is logged.
    result OpenFile(Base::String const& path);
    /// From the start.
    result Play();
    result Stop();
    /// Needs a player that is not playing.
    result Close();
    result SetVolume(int volume);

    PlayerState GetState() const { return _state; }

private:
    void _silence();
    float _gain() const { return static_cast<float>(_volume) / MaxVolume; }

    IPlayerEventListener* _listener = nullptr;
    std::shared_ptr<platform::AudioOutput> _output;
    std::shared_ptr<platform::Sound const> _sound;
    PlayerState _state = PlayerState::Initialized;
    int _volume = MaxVolume / 2;
};

} // namespace Tizen::Media

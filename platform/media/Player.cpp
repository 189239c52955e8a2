/*
 * Plays a decoded file through the shared mixer, where the player's own address marks its voice.
 * The end of the clip is noticed on the mixer's thread and posted to the event loop, which then
 * changes the state and tells the listener. `Construct` must come first, as it fetches the mixer
 * that `OpenFile` checks for.
 */
#include "platform/media/Player.h"

#include "platform/base/Log.h"
#include "platform/host/EventLoop.h"
#include "platform/io/File.h"
#include "platform/io/Paths.h"
#include "platform/media/AudioOutput.h"
#include "platform/media/Ogg.h"

namespace Tizen::Media {

using platform::EventLoop;

Player::~Player() {
    if (_output) {
        _silence();
    }
}

result Player::Construct(IPlayerEventListener& listener) {
    _listener = &listener;
    _output = platform::AudioOutput::acquire();
    return Result::Success;
}

result Player::OpenFile(Base::String const& path) {
    if (!_output || _sound) {
        return Result::InvalidState;
    }
    auto sound = platform::readOgg(platform::hostPath(path));
    if (!sound) {
        // `readOgg` gives no reason for failing, so a look at the file picks the error.
        result const error = Io::File::IsFileExist(path) ? Result::InvalidFormat : Result::FileNotFound;
        platform::log(platform::logTag, "cannot play %s: %s", path.ToUtf8().c_str(), GetErrorMessage(error));
        return error;
    }
    _sound = std::make_shared<platform::Sound const>(std::move(*sound));
    _state = PlayerState::Opened;
    return Result::Success;
}

result Player::Play() {
    if (!_sound || _state == PlayerState::Playing) {
        return Result::InvalidState;
    }
    auto const reportEnd = [this] {
        _state = PlayerState::EndOfClip;
        _listener->OnPlayerEndOfClip();
    };
    // The voice shares the sound and starts at frame 0. After a `Stop`, the earlier voice may
    // still be fading out beside it.
    _output->play({.owner = this, .sound = _sound, .gain = _gain(), .onEnd = [this, reportEnd] {
                       EventLoop::instance().post(this, reportEnd);
                   }});
    _state = PlayerState::Playing;
    return Result::Success;
}

result Player::Stop() {
    if (!_sound) {
        return Result::InvalidState;
    }
    _silence();
    _state = PlayerState::Stopped;
    return Result::Success;
}

result Player::Close() {
    if (!_sound || _state == PlayerState::Playing) {
        return Result::InvalidState;
    }
    _silence();
    // A voice that is still fading holds its own reference to the sound.
    _sound.reset();
    _state = PlayerState::Closed;
    return Result::Success;
}

result Player::SetVolume(int volume) {
    if (volume < 0 || volume > MaxVolume) {
        return Result::OutOfRange;
    }
    _volume = volume;
    // Before `Construct` the volume is just kept, and `Play` applies it: 50 gives a gain of 0.5.
    if (_output) {
        _output->setGain(this, _gain());
    }
    return Result::Success;
}

void Player::_silence() {
    // In this order, so that the mixer cannot report the end after the report has been withdrawn.
    _output->stop(this);
    EventLoop::instance().cancel(this);
}

} // namespace Tizen::Media

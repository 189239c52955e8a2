#pragma once

#include "platform/media/Sound.h"
#include "platform/sensors/Surroundings.h"
#include "platform/ui/Listeners.h"

#include <memory>
#include <string>
#include <variant>

namespace platform {

enum class TouchPhase { Down, Move, Up };

/// The things that can happen to the phone, from the window or from the event file.
namespace event {

struct Touch {
    TouchPhase phase;
    unsigned finger;
    /// In screen pixels.
    Tizen::Graphics::Point position;
};
/// Pressed and released.
struct Key {
    Tizen::Ui::KeyCode code;
};
struct Text {
    std::string utf8;
};
struct Enter {};
struct DialogAnswer {
    bool isConfirmed;
};
struct Visibility {
    bool isForeground;
};
struct MicrophoneSound {
    std::shared_ptr<Sound const> sound;
};
struct Breath {
    bool isBlowing;
};
struct Magnetic {
    Surroundings::Triple field;
};
struct Tilt {
    Surroundings::Triple angles;
};
struct Turn {
    float azimuth;
    float pitch;
};
struct Location {
    Surroundings::Position position;
};
struct Screenshot {
    std::string path;
};
struct Quit {};
/// What is queued behind it arrives on a later turn of the event loop.
struct TurnEnd {};

using Any = std::variant<Touch, Key, Text, Enter, DialogAnswer, Visibility, MicrophoneSound, Breath, Magnetic,
                         Tilt, Turn, Location, Screenshot, Quit, TurnEnd>;

} // namespace event

struct InputEvent : event::Any {
    using event::Any::Any;

    /// Null when it is of another kind.
    template <typename Kind>
    Kind const* as() const {
        return std::get_if<Kind>(this);
    }
};

} // namespace platform

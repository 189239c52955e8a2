/*
 * Reads a script of timed input events from a text file. Each line that is neither blank nor a #
 * comment goes to `parseLine`, which takes off the time and the name, finds the name in the
 * `syntaxes` table and gives the rest to that entry's parser. A parser answers nothing for
 * arguments it does not accept, and the table then supplies the wording of the message. One bad
 * line makes the whole file fail. Sorting comes last, so the lines may stand in any order of time.
 */
#include "platform/host/EventFile.h"

#include "platform/base/Log.h"
#include "platform/base/Parsing.h"
#include "platform/io/Paths.h"
#include "platform/media/Wav.h"

#include <algorithm>
#include <filesystem>

namespace platform {
namespace {

using Parsed = std::optional<InputEvent>;

/// What follows an event's name.
struct Arguments {
    std::string_view text;
    // Only a reference, so the path must outlive the parsing of the line.
    std::filesystem::path const& folder;

    /// Exactly `Count` numbers, none of a size beyond `limit`.
    template <typename Number, size_t Count>
    std::optional<std::array<Number, Count>> numbers(Number limit) {
        std::array<Number, Count> values;
        for (Number& value : values) {
            // Each `takeWord` shortens `text`, so whatever reads it next goes on where this
            // stopped.
            auto const number = parseNumber<Number>(takeWord(text));
            if (!number || *number > limit || *number < -limit) {
                return std::nullopt;
            }
            value = *number;
        }
        // Anything left over spoils the line: "1 2 3 4" fails where three numbers are wanted.
        return trimmed(text).empty() ? std::optional(values) : std::nullopt;
    }

    /// `event`, if the arguments are just `word`.
    Parsed when(std::string_view word, InputEvent event) const {
        // With an empty `word` only blank arguments match, which is how events without arguments
        // refuse extra text.
        return trimmed(text) == word ? Parsed(std::move(event)) : std::nullopt;
    }
};

constexpr int maxCoordinate = 1'000'000;
constexpr float maxSensorValue = 100'000;

Parsed parseTouch(Arguments arguments) {
    // Must stay in the order of `TouchPhase`, since the position found here is cast to it: "move"
    // is at 1, which is `TouchPhase::Move`.
    constexpr std::string_view phases[] = {"down", "move", "up"};
    auto const phase = std::ranges::find(phases, takeWord(arguments.text));
    auto const numbers = arguments.numbers<int, 3>(maxCoordinate);
    // The finger becomes unsigned below, so it must not be negative; the coordinates may be.
    if (phase == std::end(phases) || !numbers || (*numbers)[0] < 0) {
        return std::nullopt;
    }
    auto const [finger, x, y] = *numbers;
    return event::Touch{static_cast<TouchPhase>(phase - phases), static_cast<unsigned>(finger), {x, y}};
}

Parsed parseKey(Arguments arguments) {
    Parsed const back = arguments.when("back", event::Key{Tizen::Ui::KeyCode::Back});
    return back ? back : arguments.when("menu", event::Key{Tizen::Ui::KeyCode::Menu});
}

Parsed parseText(Arguments arguments) {
    // Not trimmed, so spaces at the end belong to the text.
    return arguments.text.empty() ? Parsed() : event::Text{std::string(arguments.text)};
}

Parsed parseDialog(Arguments arguments) {
    Parsed const ok = arguments.when("ok", event::DialogAnswer{true});
    return ok ? ok : arguments.when("cancel", event::DialogAnswer{false});
}

Parsed parseMicrophone(Arguments arguments) {
    std::string const name(trimmed(arguments.text));
    // The sound is loaded now, so that a bad file is reported with its line and not in the middle
    // of the run. The name is tried as it stands first, and then from the event file's folder.
    auto sound = readWav(name);
    if (!sound) {
        sound = readWav(arguments.folder / name);
    }
    return sound ? event::MicrophoneSound{std::make_shared<Sound const>(std::move(*sound))} : Parsed();
}

template <typename Sample>
Parsed parseSensor(Arguments arguments) {
    auto const values = arguments.numbers<float, 3>(maxSensorValue);
    return values ? Sample{*values} : Parsed();
}

Parsed parseLocation(Arguments arguments) {
    // One limit serves both numbers, so the latitude needs a check of its own: "95 10" is refused,
    // while "45 -170" is accepted.
    auto const degrees = arguments.numbers<double, 2>(180);
    return degrees && std::abs((*degrees)[0]) <= 90 ? event::Location{{(*degrees)[0], (*degrees)[1]}}
                                                    : Parsed();
}

Parsed parseScreenshot(Arguments arguments) {
    std::string const path(trimmed(arguments.text));
    return path.empty() ? Parsed() : event::Screenshot{path};
}

struct Syntax {
    std::string_view name;
    // Serves only the error message, where it is glued to the name; hence the space in front, as
    // in "expected key back|menu".
    char const* arguments;
    Parsed (*parse)(Arguments);
};

constexpr Syntax syntaxes[] = {
    {"touch", " down|move|up ID X Y", parseTouch},
    {"key", " back|menu", parseKey},
    {"text", " UTF8...", parseText},
    {"enter", "", [](Arguments none) { return none.when("", event::Enter{}); }},
    {"dialog", " ok|cancel", parseDialog},
    {"background", "", [](Arguments none) { return none.when("", event::Visibility{false}); }},
    {"foreground", "", [](Arguments none) { return none.when("", event::Visibility{true}); }},
    {"mic", " FILE.wav (a readable file of 8-bit or 16-bit PCM)", parseMicrophone},
    {"magnetic", " X Y Z", parseSensor<event::Magnetic>},
    {"tilt", " AZIMUTH PITCH ROLL", parseSensor<event::Tilt>},
    {"location", " LAT LON", parseLocation},
    {"shot", " FILE.png", parseScreenshot},
    {"quit", "", [](Arguments none) { return none.when("", event::Quit{}); }},
};

/// Appends the line's event and answers the empty text, or else says what is wrong.
std::string parseLine(std::string_view line, std::filesystem::path const& folder,
                      std::vector<TimedEvent>& events) {
    auto const time = parseNumber<std::uint32_t>(takeWord(line));
    if (!time) {
        return "expected the time in milliseconds";
    }
    std::string const name(takeWord(line));
    auto const syntax = std::ranges::find(syntaxes, name, &Syntax::name);
    if (syntax == std::end(syntaxes)) {
        return "unknown event \"" + name + "\"";
    }
    // By now the time and the name are gone from `line`, and just the arguments are left.
    Parsed event = syntax->parse({line, folder});
    if (!event) {
        return "expected " + name + syntax->arguments;
    }
    events.push_back({std::chrono::milliseconds(*time), std::move(*event)});
    return {};
}

} // namespace

std::optional<std::vector<TimedEvent>> readEventFile(std::string const& path) {
    auto const text = readWholeFile(path);
    if (!text) {
        log(logTag, "cannot read the event file %s", path.c_str());
        return std::nullopt;
    }
    std::filesystem::path const folder = std::filesystem::path(path).parent_path();
    std::vector<TimedEvent> events;
    std::string_view rest = *text;
    // Skipped lines are counted too, so that the number in the log is the line's place in the
    // file.
    for (int number = 1; !rest.empty(); ++number) {
        std::string_view line = takeUntil(rest, "\n");
        // The bool counts as 1 or 0 characters, which drops the carriage return of a CRLF line
        // end.
        line.remove_suffix(line.ends_with('\r'));
        if (trimmed(line).empty() || trimmed(line).starts_with('#')) {
            continue;
        }
        if (std::string const problem = parseLine(line, folder, events); !problem.empty()) {
            log(logTag, "%s, line %d: %s", path.c_str(), number, problem.c_str());
            return std::nullopt;
        }
    }
    // Stable, so that events of the same time keep the order of their lines.
    std::ranges::stable_sort(events, {}, &TimedEvent::time);
    return events;
}

} // namespace platform

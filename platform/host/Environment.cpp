/*
 * Turns the OSP_ environment variables into settings, with defaults where a variable is unset or
 * empty. The one thing kept between calls is the layout width from `usePortraitScreen`: it decides
 * the default screen, the shape that `validate` accepts and the scale, so it has to be set before
 * those are asked for. A malformed screen size silently gives way to the default in `screenSize`;
 * `validate` is what reports it.
 */
#include "platform/host/Environment.h"

#include "platform/base/Log.h"
#include "platform/base/Parsing.h"

#include <cstdlib>
#include <filesystem>

namespace platform::environment {
namespace {

using Tizen::Graphics::Dimension;

constexpr Dimension landscapeScreen{1280, 720};
constexpr Dimension portraitScreen{720, 1280};
/// What fits into this shape is whole in every taller one too.
constexpr Dimension widestPortrait{480, 800};
constexpr int maxScreenSide = 8192;

/// Zero while the program has the landscape screen.
int portraitLayoutWidth = 0;

std::string_view variable(char const* name) {
    char const* value = std::getenv(name);
    return value ? value : "";
}

// Any text but "0" counts as on, even "no".
bool isSwitchedOn(char const* name) {
    return !variable(name).empty() && variable(name) != "0";
}

std::optional<Dimension> requestedScreenSize() {
    std::string_view text = variable("OSP_SCREEN");
    // A number that cannot be parsed becomes 0, and so fails the range check below like a size
    // that is too small.
    int const width = parseNumber<int>(takeUntil(text, "x")).value_or(0);
    int const height = parseNumber<int>(text).value_or(0);
    if (std::min(width, height) < 1 || std::max(width, height) > maxScreenSide) {
        return std::nullopt;
    }
    return Dimension{width, height};
}

} // namespace

std::string appRoot() {
    std::error_code ignored;
    std::filesystem::path root = variable("OSP_APP_ROOT");
    if (root.empty()) {
        auto const executable = std::filesystem::read_symlink("/proc/self/exe", ignored);
        // For /opt/game/bin/play this gives /opt/game/share/play.
        root = executable.parent_path().parent_path() / "share" / executable.filename();
    }
    // Appending an empty name is what puts the slash at the end.
    return std::filesystem::absolute(root, ignored) / "";
}

Dimension screenSize() {
    return requestedScreenSize().value_or(portraitLayoutWidth ? portraitScreen : landscapeScreen);
}

bool isHeadless() {
    return isSwitchedOn("OSP_HEADLESS");
}

bool isUnpaced() {
    return isSwitchedOn("OSP_UNPACED");
}

std::string audioOutPath() {
    return std::string(variable("OSP_AUDIO_OUT"));
}

std::string eventsPath() {
    return std::string(variable("OSP_EVENTS"));
}

bool validate() {
    if (std::error_code ignored; !std::filesystem::is_directory(appRoot(), ignored)) {
        log(logTag, "there is no root folder %s; check OSP_APP_ROOT", appRoot().c_str());
        return false;
    }
    if (!variable("OSP_SCREEN").empty() && !requestedScreenSize()) {
        log(logTag, "OSP_SCREEN must be WIDTHxHEIGHT, each from 1 to %d, such as 1280x720", maxScreenSide);
        return false;
    }
    // Multiplied crosswise, to compare the shapes in whole numbers. 720x1280 passes, with 1280 *
    // 480 = 614400 against 720 * 800 = 576000; 1280x720 gives 345600 against 1024000 and is
    // refused.
    if (Dimension const screen = screenSize();
        portraitLayoutWidth && screen.height * widestPortrait.width < screen.width * widestPortrait.height) {
        log(logTag, "OSP_SCREEN is too wide: this program needs a screen like %dx%d, or taller",
            widestPortrait.width, widestPortrait.height);
        return false;
    }
    return true;
}

void usePortraitScreen(int layoutWidth) {
    portraitLayoutWidth = layoutWidth;
}

double layoutScale() {
    // A layout 480 wide on a screen 720 wide gives 1.5.
    return portraitLayoutWidth ? static_cast<double>(screenSize().width) / portraitLayoutWidth : 1.0;
}

} // namespace platform::environment

/*
 * Runs a private X server in a temporary folder and drives a program's window on it from outside.
 * The constructor waits for the server and notes its display, which host() hands to a program and
 * which xdotool() and closeWindow() use themselves. focusWindow() has to find a window first,
 * because the id it stores is what WINDOW and closeWindow() refer to.
 */
#include "tests/support/program/VirtualDesktop.h"

#include "tests/support/BuildPaths.h"
#include "tests/support/WaitUntil.h"

#include <arpa/inet.h>
#include <csignal>
#include <sstream>

namespace support {
namespace {

// `exec` puts the server in the shell's place, so SIGTERM reaches Xvfb itself. The relative names
// `display` and `.` rely on the process starting in _folder.
std::vector<std::string> serverCommand(int width, int height) {
    // The server picks a free display and writes its number to a file, and keeps its pixels in another.
    return {"sh", "-c",
            "exec Xvfb -displayfd 3 -nolisten tcp -noreset -fbdir . -screen 0 " + std::to_string(width) +
                "x" + std::to_string(height) + "x24 3>display"};
}

} // namespace

VirtualDesktop::VirtualDesktop(int width, int height)
    : _server(serverCommand(width, height), {}, _folder.path(), _folder.path("server.log")) {
    // The newline marks the number as complete: "1" may be the start of "12\n", which becomes
    // display ":12".
    auto const isReadyOrDead = [this] {
        return _folder.read("display").ends_with('\n') || !_server.isRunning();
    };
    EXPECT_TRUE(waitUntil(isReadyOrDead) && _server.isRunning()) << _folder.read("server.log");
    _display = ":" + std::to_string(std::atoi(_folder.read("display").c_str()));
}

VirtualDesktop::~VirtualDesktop() {
    shutDown();
}

void VirtualDesktop::shutDown() {
    // Gently, so that it removes its socket.
    _server.kill(SIGTERM);
    _server.wait();
}

void VirtualDesktop::host(Program& program) const {
    program.setVariable("OSP_HEADLESS", std::nullopt);
    program.setVariable("DISPLAY", _display);
    program.setVariable("SDL_VIDEODRIVER", "x11");
    program.setVariable("SDL_AUDIODRIVER", "none");
}

Picture::Area VirtualDesktop::focusWindow(std::string const& title) {
    // No match prints nothing, which atol turns into 0, so the search goes on. The title is read
    // as a regular expression and must hold no blanks, since xdotool() splits at them.
    EXPECT_TRUE(waitUntil([&] {
        _window = std::to_string(std::atol(xdotool("search --onlyvisible --name ^" + title + "$").c_str()));
        return _window != "0";
    })) << "no window called "
        << title;
    xdotool("windowfocus --sync WINDOW");

    Picture::Area area;
    std::sscanf(xdotool("getwindowgeometry --shell WINDOW").c_str(),
                "WINDOW=%*d X=%d Y=%d WIDTH=%d HEIGHT=%d", &area.x, &area.y, &area.width, &area.height);
    return area;
}

std::string VirtualDesktop::xdotool(std::string const& arguments) {
    std::vector<std::string> command{"xdotool"};
    std::istringstream words(arguments);
    for (std::string word; words >> word;) {
        command.push_back(word == "WINDOW" ? _window : word);
    }
    Process(command, {{"DISPLAY", _display}}, _folder.path(), _folder.path("xdotool.log")).wait();
    return _folder.read("xdotool.log");
}

void VirtualDesktop::closeWindow() {
    std::string const script = std::string(sourceDir) + "/tests/support/program/close_window.py";
    Process closer({python, script, _window}, {{"DISPLAY", _display}}, _folder.path(),
                   _folder.path("close.log"));
    EXPECT_EQ(closer.wait(), 0) << _folder.read("close.log");
}

Picture VirtualDesktop::picture() const {
    // An XWD file: a header of big-endian words, a colour map, and the pixels last.
    constexpr size_t widthWord = 4;
    constexpr size_t heightWord = 5;
    // A missing file reads as empty and leaves the header zero, which gives a picture of 0 by 0.
    std::string const file = _folder.read("Xvfb_screen0");
    std::uint32_t header[heightWord + 1] = {};
    file.copy(reinterpret_cast<char*>(header), sizeof header);
    int const width = static_cast<int>(ntohl(header[widthWord]));
    int const height = static_cast<int>(ntohl(header[heightWord]));

    std::vector<std::uint32_t> pixels(width * height);
    size_t const size = pixels.size() * sizeof pixels[0];
    // Counting back from the end skips the colour map whatever its size: 640 by 480 takes the last
    // 1228800 bytes.
    file.copy(reinterpret_cast<char*>(pixels.data()), size, file.size() - size);
    return {width, height, std::move(pixels)};
}

} // namespace support

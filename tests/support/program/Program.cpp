/*
 * Runs a built program in its own copy of its shared files, driven by a script of timed events and
 * observed through its output and audio files. Starting writes the event file, assembles the
 * command line and hands both to a Process. The Events builder produces the script: it keeps a
 * running time in milliseconds and stamps each line with it.
 */
#include "tests/support/program/Program.h"

#include "tests/support/BuildPaths.h"
#include "tests/support/WaitUntil.h"

#include <filesystem>
#include <sstream>

namespace support {
namespace {

namespace files = std::filesystem;

constexpr char const* eventsFile = "run.events";
constexpr char const* outputFile = "output.txt";
constexpr char const* audioFile = "output.wav";

void install(files::path const& source, files::path const& root) {
    std::error_code error;
    files::copy(source, root, files::copy_options::recursive, error);
    // The developer may have used the program; settings are the only .ini files in data/.
    for (auto const& entry : files::directory_iterator(root / "data", error)) {
        if (entry.path().extension() == ".ini") {
            files::remove(entry, error);
        }
    }
}

} // namespace

Program::Program(std::string name) : _name(std::move(name)) {
    install(files::path(buildDir) / "share" / _name, _root.path());
    // An entry without a value removes the variable, so the developer's own display and settings
    // do not reach the program.
    _variables = {{"OSP_APP_ROOT", _root.path()},
                  {"OSP_HEADLESS", "1"},
                  {"OSP_EVENTS", _root.path(eventsFile)},
                  {"OSP_AUDIO_OUT", _root.path(audioFile)},
                  {"OSP_SCREEN", std::nullopt},
                  {"OSP_UNPACED", std::nullopt},
                  {"DISPLAY", std::nullopt},
                  {"WAYLAND_DISPLAY", std::nullopt}};
}

void Program::setVariable(std::string const& name, std::optional<std::string> value) {
    // Takes effect at the next start, since a running process already has its environment.
    _variables[name] = std::move(value);
}

int Program::run(std::string const& events, std::vector<std::string> const& arguments) {
    return start(events, arguments).wait();
}

Process& Program::start(std::string const& events, std::vector<std::string> const& arguments) {
    // Ends a previous run before its event and output files are overwritten.
    _process.reset();
    _root.write(eventsFile, events);
    // Lets waitForOutput read at once, without finding text from an earlier run.
    _root.write(outputFile, "");

    std::vector<std::string> command;
    if (!_redirection.empty()) {
        // The last "sh" becomes `$0` and the words added below become `$1` onwards. `"$@"` passes
        // them on unsplit, while the shell interprets the redirection text.
        command = {"sh", "-c", "\"$@\" " + _redirection, "sh"};
    }
    std::istringstream emulatorWords(emulator);
    // Splits at white space only, without regard to quotes; an empty text adds no words.
    for (std::string word; emulatorWords >> word;) {
        command.push_back(word);
    }
    command.push_back(files::path(buildDir) / "bin" / _name);
    command.insert(command.end(), arguments.begin(), arguments.end());
    _process = std::make_unique<Process>(command, _variables, _root.path(), _root.path(outputFile));
    return *_process;
}

bool Program::waitForOutput(std::string const& text, std::chrono::seconds limit) {
    auto const hasPrinted = [&] { return output().find(text) != std::string::npos; };
    // Waiting also stops when the program ends, so the text is looked for once more: it may have
    // come just before the exit, or not at all. A process must have been started.
    return waitUntil([&] { return hasPrinted() || !_process->isRunning(); }, limit) && hasPrinted();
}

std::string Program::output() const {
    return _root.read(outputFile);
}

Recording Program::audio(int channel) const {
    return Recording::load(_root.path(audioFile), channel);
}

Events& Events::wait(int milliseconds) {
    _time += milliseconds;
    return *this;
}

// Fills the time with harmless events in whole steps, so it rounds up: 100 milliseconds become
// three events and advance the time by 120.
Events& Events::idle(int milliseconds) {
    constexpr int step = 40;
    // Moving a finger that is not down does nothing.
    constexpr int unusedFinger = 999;
    for (int waited = 0; waited < milliseconds; waited += step) {
        wait(step).touch("move", unusedFinger, 0, 0);
    }
    return *this;
}

Events& Events::then(std::string const& event) {
    _lines += std::to_string(_time) + " " + event + "\n";
    return *this;
}

// At time 50, a tap at (3, 4) writes "50 touch down 0 3 4" and "60 touch up 0 3 4", and leaves the
// time at 70.
Events& Events::tap(int x, int y) {
    constexpr int moment = 10;
    return touch("down", 0, x, y).wait(moment).touch("up", 0, x, y).wait(moment);
}

Events& Events::touch(std::string const& phase, int finger, int x, int y) {
    return then("touch " + phase + " " + std::to_string(finger) + " " + std::to_string(x) + " " +
                std::to_string(y));
}

std::string Events::thenQuit() const {
    // Works on a copy, so the original can be extended and used again without a "quit" in its
    // middle.
    return Events(*this).then("quit")._lines;
}

} // namespace support

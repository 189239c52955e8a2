#pragma once

#include "tests/support/picture/Picture.h"
#include "tests/support/program/Process.h"
#include "tests/support/recording/Recording.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <chrono>
#include <memory>

namespace support {

/// A private installation of one of this build's programs, run headless from an event file
/// (docs/platform.md). It can be run again, and then finds what it saved.
///
///     support::Program program("sorvinta");
///     ASSERT_EQ(program.run("100 key back\n500 shot main.png\n600 quit\n"), 0) << program.output();
///     EXPECT_THAT(program.shot("main.png").at(10, 10), support::isNear({226, 100, 111}));
///
/// The test's CMakeLists.txt needs `add_dependencies(<name>_tests <program>)`.
class Program {
public:
    /// `name` is the executable's path below bin/. The root folder starts as a copy of share/<name>, without
    /// any saved settings, or else empty.
    explicit Program(std::string name);

    /// The root folder, with data/ and res/. It is also the working folder, so relative `shot` and `mic`
    /// files lie here.
    TempFolder const& root() const { return _root; }
    /// Nothing for `value` removes the variable.
    void setVariable(std::string const& name, std::optional<std::string> value);

    /// Appends this to the shell command that runs it, such as "2>&1 | head -1".
    void redirect(std::string redirection) { _redirection = std::move(redirection); }

    /// Runs it to its end and answers the exit status.
    int run(std::string const& events, std::vector<std::string> const& arguments = {});
    /// Leaves it running.
    Process& start(std::string const& events, std::vector<std::string> const& arguments = {});
    /// Waits until the running program has printed `text`; false when it ends without having done so.
    bool waitForOutput(std::string const& text, std::chrono::seconds limit = std::chrono::seconds(60));

    /// Standard output and error of the latest run.
    std::string output() const;
    Picture shot(std::string const& name) const { return Picture::load(_root.path(name)); }
    /// What it played in the latest run.
    Recording audio(int channel = 0) const;

private:
    std::string _name;
    TempFolder _root;
    Process::Variables _variables;
    std::string _redirection;
    std::unique_ptr<Process> _process;
};

/// Writes an event file step by step, each step coming some milliseconds after the one before.
class Events {
public:
    Events& wait(int milliseconds);
    /// Waits in many short steps, so that a program that is slowed down still gets a turn for each tick of
    /// its timers.
    Events& idle(int milliseconds);
    /// Adds a line at the present time.
    Events& then(std::string const& event);
    /// Finger 0 comes down and is lifted a moment later.
    Events& tap(int x, int y);
    Events& touch(std::string const& phase, int finger, int x, int y);

    /// For a program that ends by itself.
    std::string const& lines() const { return _lines; }
    /// The lines so far, and `quit`.
    std::string thenQuit() const;

private:
    std::string _lines;
    int _time = 0;
};

} // namespace support

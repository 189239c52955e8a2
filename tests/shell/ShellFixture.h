/*
 * Runs the shell's extMain() inside the test process and routes its callbacks to functions that a
 * test can replace. The constructor sets the environment and registers the callbacks; run() then
 * stores the scripted events in a file and enters the shell. A test therefore assigns its
 * functions before it calls run().
 */
#pragma once

#include "shell/Main.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <gtest/gtest.h>

#include <functional>

namespace shell = crt::ext::main;

/// Runs the real shell, headless, with the test's functions as its callbacks.
class ShellFixture : public testing::Test {
protected:
    ShellFixture() {
        _current = this;
        setenv("OSP_APP_ROOT", _root.path().c_str(), 1);
        setenv("OSP_HEADLESS", "1", 1);
        setenv("OSP_UNPACED", "1", 1);
        setenv("OSP_SCREEN", "200x100", 1);

        shell::setDisplayCallback(
            [](crt::ext::DisplayDescription* display) { _current->onDisplay(*display); });
        shell::setInitCallback([] {
            _current->onInit();
            // Init reports success whatever onInit does; a test makes it fail through
            // requestTermination().
            return true;
        });
        shell::setUpdateCallback([](float elapsed) { _current->onUpdate(elapsed); });
        shell::setRenderCallback([] { _current->onRender(); });
        shell::setTermCallback([] { _current->onTerm(); });
    }

    /// Gives the exit status.
    int run(std::string const& events = "") {
        setenv("OSP_EVENTS", _root.write("events.txt", events + "\n").c_str(), 1);
        return shell::extMain();
    }

    std::function<void(crt::ext::DisplayDescription&)> onDisplay = [](auto&) {};
    std::function<void()> onInit = [] {};
    std::function<void(float)> onUpdate = [](float) {};
    std::function<void()> onRender = [] {};
    std::function<void()> onTerm = [] {};

    support::LogCapture log;

private:
    // The registered callbacks capture nothing and find the fixture here, so the fixture built
    // last receives the calls.
    static inline ShellFixture* _current = nullptr;

    support::TempFolder _root;
};

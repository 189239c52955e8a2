#pragma once

#include "crt/CommandLine.h"
#include "game/velmora/GameMain.h"
#include "gmp/Handlers.h"
#include "shell/Main.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/log/OutputCapture.h"

#include <functional>

namespace support {

/// Runs the whole game inside the test's process, where a test can look at it between two frames.
class InProcessGame : public testing::Test {
protected:
    InProcessGame() {
        setenv("OSP_APP_ROOT", folder.root().path().c_str(), 1);
        setenv("OSP_HEADLESS", "1", 1);
        setenv("OSP_UNPACED", "1", 1);
        // What the platform's `main` does for a headless program.
        setenv("ALSOFT_DRIVERS", "null", 1);
        setenv("OSP_SCREEN", "200x100", 1);
        unsetenv("OSP_EVENTS");
        crt::detail::setCommandLine("velmora");
    }

    /// Calls `onFrame` with each frame's number, from inside the update, until it answers false.
    static int run(std::function<bool(int)> onFrame) {
        Watcher watcher{std::move(onFrame)};
        crt::ext::main::becomeForegroundEvent.connect(&watcher, &Watcher::start);
        int const status = gm::gameMain();
        crt::ext::main::becomeForegroundEvent.disconnect(&watcher, &Watcher::start);
        return status;
    }

    GameRun folder;
    OutputCapture output;

private:
    struct Watcher : gmp::HDL_NEW_FRAME {
        explicit Watcher(std::function<bool(int)> onFrame) : onFrame(std::move(onFrame)) {}

        void start() { join(gmp::pHdlNewFrameCollection); }

        void OnNewFrame() override {
            if (!onFrame(frame++)) {
                crt::ext::main::requestTermination(0);
            }
        }

        std::function<bool(int)> onFrame;
        int frame = 0;
    };
};

} // namespace support

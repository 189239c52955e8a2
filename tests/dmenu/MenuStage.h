/*
 * A base for menu tests that lets time pass and keys be pressed without a real clock or device. A
 * test sets key values and runs frames, in which the registered handlers see the input; strike()
 * combines both.
 */
#pragma once

#include "game/dmenu/DebugMenuKeyboard.h"
#include "game/dmenu/Painting.h"
#include "game/inp/Manager.h"
#include "gmp/Handlers.h"
#include "gprj/SceneHandlers.h"
#include "tests/support/input/TestKeyboard.h"
#include "tests/support/movies/MovieStage.h"

#include <gmock/gmock.h>

/// A screen, the kernel's timers and a keyboard.
class MenuStage : public testing::Test, protected support::MovieStage {
protected:
    // The time each simulated frame reports to its handlers, so ten frames stand for one second.
    static constexpr float frameSeconds = 0.1f;

    MenuStage(int width, int height) : MovieStage(width, height) {}

    void runFrames(int count = 1) const {
        for (int frame = 0; frame < count; ++frame) {
            gmp::callFrameHandlers(frameSeconds);
        }
    }

    /// Holds the keys for one frame, and releases them for another.
    void strike(std::initializer_list<int> codes) const {
        // All keys change before the frame runs, so a combination arrives together.
        for (float const value : {1.0f, 0.0f}) {
            for (int const code : codes) {
                keyboard.keys[code] = value;
            }
            runFrames();
        }
    }

    static support::Rgb rgb(gfx::Argb color) {
        // Drops the alpha in the top byte: 0xFF102030 gives 16, 32, 48.
        return {int(color >> 16 & 0xFF), int(color >> 8 & 0xFF), int(color & 0xFF)};
    }
    static testing::Matcher<support::Rgb> is(gfx::Argb color) { return support::isNear(rgb(color)); }

    gmp::HandlerCollections handlers;
    gprj::SceneHandlerCollections sceneHandlers;
    crt::ComponentUse<inp::Manager> input;
    // Created through the input manager, so this reference must not be used once the manager is
    // gone.
    support::TestKeyboard& keyboard = *input->createDevice<support::TestKeyboard>();
};

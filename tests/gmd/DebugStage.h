#pragma once

#include "cam/Camera.h"
#include "gmd/Manager.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/movies/MovieStage.h"

#include <gtest/gtest.h>

/// Debug drawing on a screen of 200 by 100 pixels. The camera looks down the z axis without perspective: the
/// origin is in the middle, and a unit is 10 pixels long.
class DebugStage : public testing::Test {
protected:
    DebugStage() {
        camera.lookAt({0, 0, 20}, math::vZero, math::vUnitY);
        camera.setOrthographic(20, 0.5f);
        start();
    }

    static gmd::Manager& manager() { return *gmd::Manager::instance(); }

    void start(int poolBytes = 64 * 1024) {
        running.reset();
        gmd::Manager::configure(poolBytes);
        running.emplace();
    }

    support::Picture draw(float elapsed = 0.25f) {
        stage.screen.nextFrame();
        manager().tick(elapsed, gmd::Manager::TimeRunning);
        manager().render(&camera);
        return stage.screen.capture();
    }

    support::LogCapture log;
    gmp::HandlerCollections kernel;
    support::MovieStage stage{200, 100};
    cam::Camera camera;
    std::optional<crt::ComponentUse<gmd::Manager>> running;
};

/*
 * Flies a free camera with keys, drags and taps, and checks where it stands and where it looks. A
 * test sets its input on a test keyboard or touch screen and then runs a step, which passes the
 * input on before the camera changes the view. Touches are given as fractions of the screen. The
 * last test runs a whole game instead, to check that its clock stands still during the flight.
 */
#include "game/camera/ZeroCamera.h"

#include "debug/Renderer.h"
#include "game/gm/GameTimer.h"
#include "ovs/Settings.h"
#include "tests/support/in_process_game/InProcessGame.h"
#include "tests/support/input/TestKeyboard.h"
#include "tests/support/input/TouchScreen.h"

#include <gmock/gmock.h>

using camera::ZeroCamera;
using math::Vector2;
using math::Vector3;
using support::TestKeyboard;

namespace {

MATCHER_P(isAbout, expected, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ", " << arg.z << ")";
    return math::distance(arg, expected) < 0.002f;
}

/// The view direction after a turn to the left and upwards, from looking along -z.
Vector3 heading(float yaw, float pitch) {
    // Zero for both gives (0, 0, -1), and a yaw of 90 degrees gives (-1, 0, 0), which is to the
    // left.
    return {-std::sin(yaw) * std::cos(pitch), std::sin(pitch), -std::cos(yaw) * std::cos(pitch)};
}

/// The camera is on, at the origin, and looks along -z. At the default speed a step is one unit long.
class FreeCamera : public testing::Test {
protected:
    static constexpr float dt = 0.1f;

    // The camera starts switched off. The view is placed after the step that switches it on.
    FreeCamera() {
        hold({ZeroCamera::KeyToggle});
        reset();
    }

    void reset() { view.lookAt(math::vZero, -math::vUnitZ, math::vUnitY); }
    Vector3 direction() const { return -view.getBack(); }

    void step() {
        screen.update();
        zero->update(dt, view);
    }

    /// For one step.
    void hold(std::vector<ZeroCamera::Key> const& keys) {
        for (auto const key : keys) {
            keyboard.keys[key] = 1;
        }
        step();
        // Without this the keys would still be down in the next step.
        keyboard.keys = {};
    }

    /// The drag takes effect in just one step.
    void drag(Vector2 from, Vector2 by) {
        screen.press(0, from.x, from.y);
        step();
        screen.move(0, from.x + by.x, from.y + by.y);
        step();
        // The clock moves on before the release, so the touch is too long for a tap, which tap()
        // makes with no time in between.
        screen.time += 1;
        screen.release(0, from.x + by.x, from.y + by.y);
        screen.update();
        screen.update();
        step();
    }

    void tap(float x, float y) {
        screen.press(0, x, y);
        screen.release(0, x, y);
        step();
    }

    support::TouchScreen screen;
    TestKeyboard& keyboard = *screen.manager->createDevice<TestKeyboard>();
    // Optional, so that a test can build the camera anew after it has changed the settings.
    std::optional<ZeroCamera> zero{std::in_place};
    cam::Camera view;
};

TEST_F(FreeCamera, EachKeyHasItsOwnEffect) {
    struct Case {
        std::vector<ZeroCamera::Key> keys;
        Vector3 position;
        float yaw = 0;
        float pitch = 0;
    };
    using enum ZeroCamera::Key;
    // Turning by dt in one step means one radian a second, and the fast key gives five times the
    // way. With opposite keys down, right wins over left and up over down. The case with the
    // toggle has to stay last, because it leaves the camera switched off.
    for (auto const& [keys, position, yaw, pitch] : {
             Case{{KeyForward}, {0, 0, -1}},
             {{KeyBackward, KeyFast}, {0, 0, 5}},
             {{KeyStrafeLeft, KeyRise}, {-1, 1, 0}},
             {{KeyStrafeRight, KeySink}, {1, -1, 0}},
             {{KeyTurnLeft, KeyLookDown}, math::vZero, dt, -dt},
             {{KeyTurnLeft, KeyTurnRight, KeyLookUp, KeyLookDown}, math::vZero, -dt, dt},
             {{KeyToggle, KeyForward}, math::vZero},
         }) {
        reset();
        hold(keys);
        EXPECT_THAT(view.getPosition(), isAbout(position)) << keys[0];
        EXPECT_THAT(direction(), isAbout(heading(yaw, pitch))) << keys[0];
    }
}

TEST_F(FreeCamera, TakesItsSpeedFromTheSettings) {
    crt::ComponentUse<ovss::Component> const settings;
    ovssSetDefault(ovssCreateKeyInt(nullptr, "ZeroSpeed"), 30);
    // The new camera starts switched off, so toggle and rise share a step: 30 units a second for
    // 0.1 seconds make 3.
    zero.emplace();
    hold({ZeroCamera::KeyToggle, ZeroCamera::KeyRise});
    EXPECT_THAT(view.getPosition(), isAbout(Vector3(0, 3, 0)));
}

TEST_F(FreeCamera, StopsFiveDegreesShortOfTheVertical) {
    // The limit of 85 degrees is about 1.48 radians. A pitch of 1.55 passes it, and 2.5 would even
    // go over the vertical and turn the view upside down, which the check of the up vector rules
    // out.
    for (float const pitch : {1.55f, -1.55f, 2.5f}) {
        reset();
        ZeroCamera::applyRotation(view, 1, std::copysign(0.01f, pitch));
        ZeroCamera::applyRotation(view, 0, pitch);
        EXPECT_THAT(direction(), isAbout(heading(1, std::copysign(85 * math::radiansPerDegree, pitch))));
        EXPECT_GT(view.getUp().y, 0);
    }
}

TEST_F(FreeCamera, EachZoneHasItsOwnEffect) {
    struct Case {
        Vector2 start;
        Vector3 position;
        float yaw = 0;
        float pitch = 0;
    };
    // Screen y runs downwards, so each drag goes 0.1 to the right and 0.2 up. On the top edge the
    // 0.1 becomes 2 units sideways, on the right edge the 0.2 becomes 4 units of height, and in
    // the upper left quadrant they become 3 and 8. The quadrant below that goes forward instead of
    // up. In the last case the view turns by the same share of its angles, against the drag, so
    // the scene follows the finger.
    for (auto const& [start, position, yaw, pitch] : {
             Case{{0.02f, 0.05f}, {0, 0, -2}},
             {{0.5f, 0.05f}, {2, 0, 0}},
             {{0.98f, 0.5f}, {0, 4, 0}},
             {{0.5f, 0.95f}, {2, 0, 0}},
             {{0.25f, 0.25f}, {3, 8, 0}},
             {{0.25f, 0.75f}, {3, 0, -8}},
             {{0.75f, 0.75f}, math::vZero, -0.03f, 0.12f},
             // No zone takes this one.
             {{0.75f, 0.4f}, math::vZero, 0.1f * view.getFov(), -0.2f * view.verticalAngle()},
         }) {
        reset();
        drag(start, {0.1f, -0.2f});
        EXPECT_THAT(view.getPosition(), isAbout(position)) << start.x << " " << start.y;
        EXPECT_THAT(direction(), isAbout(heading(yaw, pitch))) << start.x << " " << start.y;
    }
}

TEST_F(FreeCamera, ASecondFingerOnAnEdgeFallsThroughToTheQuadrantAndBothAreMarked) {
    cstl::ScopedSingleton<debug::Renderer> const markers(1000u);
    screen.press(1, 0.02f, 0.3f);
    screen.press(2, 0.02f, 0.7f);
    step();
    EXPECT_EQ(markers->commands().size(), 1u + 40 + 50 + 20);
    screen.move(2, 0.12f, 0.7f);
    step();
    // The first finger holds the edge, so the second one's 0.1 gives 3 units, as in the lower left
    // quadrant.
    EXPECT_THAT(view.getPosition(), isAbout(Vector3(3, 0, 0)));
}

TEST_F(FreeCamera, ATapTurnsTheViewGradually) {
    float const turn = view.getFov() / 2;
    tap(0.25f, 0.5f);
    // A step covers nine tenths of the turn that is left, so the first makes 0.9 of it and the
    // second 0.9 + 0.09 = 0.99.
    EXPECT_THAT(direction(), isAbout(heading(0.9f * turn, 0)));
    step();
    EXPECT_THAT(direction(), isAbout(heading(0.99f * turn, 0)));
}

TEST_F(FreeCamera, OrbitsThePointWhereTwoTapsCrossButNotOverThePole) {
    constexpr Vector3 pivot(1, 2, -3);
    // The camera looks at the pivot from two sides, and a tap in the middle of the screen picks
    // each line of sight. The two lines cross at the pivot.
    for (Vector3 const offset : {Vector3(0, 0, 10), Vector3(-10, 0, 0)}) {
        view.lookAt(pivot + offset, pivot, math::vUnitY);
        tap(0.5f, 0.5f);
    }
    for (int round = 0; round < 30; ++round) {
        Vector3 const before = view.getPosition();
        drag({0.6f, 0.4f}, {0.2f, -0.2f});
        EXPECT_NEAR(math::distance(view.getPosition(), pivot), 10, 0.01f);
        EXPECT_THAT(direction(), isAbout(normalized(pivot - view.getPosition())));
        // The first six rounds must each climb by more than 0.5. Later ones may not, as the camera
        // comes to its highest point.
        EXPECT_TRUE(round > 5 || view.getPosition().y > before.y + 0.5f);
    }
    // The limit is about 9.88 units above the pivot, while straight over it would be 10.
    EXPECT_LT(view.getPosition().y - pivot.y, 10 * std::sin(81 * math::radiansPerDegree));
}

TEST_F(FreeCamera, DoesNotOrbitAPivotThatItStandsOn) {
    // Both taps are made from the origin with the same view. The drag after them must neither move
    // nor turn the camera.
    tap(0.5f, 0.5f);
    tap(0.5f, 0.5f);
    drag({0.6f, 0.4f}, {0.2f, -0.2f});
    EXPECT_THAT(view.getPosition(), isAbout(math::vZero));
    EXPECT_THAT(direction(), isAbout(heading(0, 0)));
}

using FreeCameraInTheGame = support::InProcessGame;

TEST_F(FreeCameraInTheGame, FliesWhileTheWorldStandsStill) {
    folder.writeData("scripts/startup.lua", "");
    TestKeyboard* keyboard = nullptr;
    std::vector<float> times;
    std::vector<float> heights;
    run([&](int frame) {
        if (frame == 0) {
            keyboard = inp::Manager::instance()->createDevice<TestKeyboard>();
            keyboard->keys[ZeroCamera::KeyRise] = 1;
            ZeroCamera::createInstance();
        }
        // The rise key stays down from the first frame on, but the camera climbs just between
        // these two toggles. The values recorded below are those from before the frame's own input
        // takes effect, so index 2 is the last before the flight, and from index 5 on the height
        // no longer changes.
        keyboard->keys[ZeroCamera::KeyToggle] = frame == 2 || frame == 5;
        times.push_back(gm_time::Timer::instance()->getTime());
        heights.push_back(cam::GameCamera::instance()->getPos().y);
        if (frame == 8) {
            ZeroCamera::destroyInstance();
        }
        return frame < 8;
    });
    EXPECT_EQ(heights[2], 0);
    EXPECT_GT(heights[5], heights[4]);
    EXPECT_EQ(heights[8], heights[5]);
    EXPECT_EQ(times[5], times[2]);
    EXPECT_GT(times[8], times[5]);
}

} // namespace

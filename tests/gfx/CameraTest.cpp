/*
 * Checks how cameras turn world points into screen positions and back, and how the game camera
 * moves, shakes and hands its view to others. Changes to the game camera collect until update,
 * which applies the shakers, or an active free camera instead, and publishes the result for
 * snapshot. The tests therefore step time by hand and compare positions with values worked out
 * from the shaker's parameters.
 */
#include "game/cam/GameCamera.h"
#include "gfx/camera/SceneCamera.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/vectors/VectorMatchers.h"

#include <thread>

using math::Vector3;

namespace {

auto isAbout(Vector3 const& expected) {
    return support::IsWithin(1e-3f, expected);
}

TEST(Camera, ProjectsPointsOntoTheScreen) {
    cam::Camera camera;
    camera.setFov(math::pi / 2);
    camera.setAspect(2);
    // Looking along +Z, the world's +X is on the left.
    std::pair<Vector3, Vector3> const cases[] = {
        {{0, 0, 10}, {100, 50, 10}},
        {{10, 5, 10}, {50, 25, 10}},
        {{-100, -100, 4}, {200, 100, 4}},
        {{3, 3, 0}, {0, 0, 0}},
    };
    // At depth 10 the view reaches 10 up and, with aspect 2, 20 sideways. The point (10, 5, 10) is
    // thus half way to the left and top edges, at 50 of 200 and 25 of 100. Points outside are
    // clamped to the edge, and one at depth 0 gives zeros.
    for (auto const& [point, expected] : cases) {
        EXPECT_THAT(camera.projectToScreen(point, 200, 100), isAbout(expected));
    }
}

TEST(Camera, RaysLeadBackToTheirScreenPositionUnderEitherProjection) {
    cam::Camera camera;
    camera.setNear(2);
    // The axes have length 3, which must not show in the results. The third row points backwards,
    // so this camera looks along -X and its near plane lies 2 in front, at x = 1 - 2 = -1.
    camera.setTransform({{{0, 0, -3}, {0, 3, 0}, {3, 0, 0}, {5, 6, 7}}});
    EXPECT_THAT(camera.getBack(), isAbout(math::vUnitX));
    camera.setPosition({1, 2, 3});
    EXPECT_THAT(camera.screenToWorldPoint(0.5f, 0.5f), isAbout(Vector3(-1, 2, 3)));

    // The first round uses perspective and the second the orthographic projection set at the end
    // of the loop body.
    for (int round = 0; round < 2; ++round) {
        Vector3 const start = camera.screenToWorldPoint(0.25f, 0.75f);
        Vector3 const direction = camera.screenToRayDirection(0.25f, 0.75f);
        Vector3 const farther = camera.projectToScreen(start + direction * 30, 1, 1);
        EXPECT_NEAR(math::length(direction), 1, 1e-5);
        EXPECT_THAT(camera.projectToScreen(start, 1, 1), isAbout(Vector3(0.25f, 0.75f, 2)));
        // The camera looks along -X, so direction.x is negative and subtracting it adds to the
        // depth.
        EXPECT_THAT(farther, isAbout(Vector3(0.25f, 0.75f, 2 - 30 * direction.x)));
        camera.setOrthographic(8, 0.5f);
    }
}

TEST(GameCamera, TakesTheViewOfASceneCamera) {
    support::GlScreen const screen(64, 32);
    cam::GameCamera game;
    cam::Camera const& camera = *game.getCamera();
    gfx::SceneNode node;
    node.setLocalMatrix(math::translationMatrix({0, 0, 10}));
    node.updateWorldMatrix();
    gfx::camera::SceneCamera sceneCamera(node, math::pi / 2, 1);

    sceneCamera.projection = sceneCamera.Orthographic;
    sceneCamera.size = 8;
    game.set(&sceneCamera);
    // The size 8 is the width, and the 2:1 screen makes the height 4: 0.5 + 2/8 = 0.75 and 0.5 -
    // 1/4 = 0.25.
    EXPECT_THAT(camera.projectToScreen({2, 1, 0}, 1, 1), isAbout(Vector3(0.75f, 0.25f, 10)));

    sceneCamera.projection = sceneCamera.Perspective;
    game.set(&sceneCamera);
    // Here the scene camera's own aspect of 1 counts, not the screen's. At depth 10 the view is 20
    // wide and high, giving 0.5 + 2/20 = 0.6 and 0.5 - 1/20 = 0.45.
    EXPECT_THAT(camera.projectToScreen({2, 1, 0}, 1, 1), isAbout(Vector3(0.6f, 0.45f, 10)));

    game.set(nullptr);
    EXPECT_THAT(game.getPos(), isAbout(Vector3(0, 0, -10)));
    EXPECT_THAT(camera.getBack(), isAbout(-math::vUnitZ));
}

TEST(GameCamera, ShakesAboutItsPlaceAndComesToRestThere) {
    cam::GameCamera game;
    cstl::WeakPtr<cam::ShakingEffect> const effect =
        game.startShaker({.time = 1, .amplitude = 4, .count = 1, .rotate = 10});

    game.update(0.25f);
    // The swing fades with time: after a quarter of its single period it is at its peak, 4 * 0.75
    // = 3. At three quarters it is 4 * -0.25 = -1.
    EXPECT_THAT(game.getCamera()->getPosition(), isAbout(Vector3(0, 3, -10)));
    float const turn = std::acos(-game.getCamera()->getBack().z) * math::degreesPerRadian;
    EXPECT_TRUE(turn > 0.1f && turn < 15) << turn;

    // The position read here is the resting place without the shake; otherwise the offset of 3
    // would stay in it.
    game.setPos(game.getPos() + Vector3(7, 0, 0));
    game.update(0.5f);
    EXPECT_THAT(game.getCamera()->getPosition(), isAbout(Vector3(7, -1, -10)));

    game.update(0.25f);
    // The game camera drops an effect once its time is up, which empties the weak pointer.
    EXPECT_FALSE(effect);
    EXPECT_THAT(game.getCamera()->getPosition(), isAbout(Vector3(7, 0, -10)));
    EXPECT_THAT(game.getCamera()->getBack(), isAbout(-math::vUnitZ));
}

TEST(GameCamera, AnotherThreadSeesOnlyWholeUpdates) {
    cam::GameCamera game;
    std::atomic<bool> isDone = false;
    std::thread drawing([&] {
        while (!isDone) {
            ASSERT_EQ(game.snapshot().getPosition().y, 0);
        }
    });
    for (int frame = 1; frame <= 2000; ++frame) {
        // A half-finished state that the other thread must not see, as no update falls between the
        // two calls.
        game.setPos({0, 5, 0});
        game.setPos({static_cast<float>(frame), 0, 0});
        game.update(0.01f);
    }
    isDone = true;
    drawing.join();
    // Without an update after it, this change stays out of the snapshot.
    game.setPos({0, 5, 0});
    EXPECT_THAT(game.snapshot().getPosition(), isAbout(Vector3(2000, 0, 0)));
}

TEST(GameCamera, HoldsThirtyTwoShakersWhichCanBeStopped) {
    support::LogCapture log;
    cam::GameCamera game;
    cam::ShakingEffectParams const params{.time = 1, .amplitude = 1, .count = 1};
    cstl::WeakPtr<cam::ShakingEffect> const first = game.startShaker(params);
    for (int i = 1; i < 32; ++i) {
        ASSERT_TRUE(game.startShaker(params));
    }
    // A null argument stops nothing, so the list keeps its 32 shakers and the next start is
    // refused.
    game.stopShaker(nullptr);
    EXPECT_FALSE(game.startShaker(params));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "shaker list is full!"));

    game.stopShaker(first.get());
    EXPECT_FALSE(first);
    EXPECT_TRUE(game.startShaker({}));
    game.update(0.25f);
    // The 31 shakers left from before add up, each at 1 * 0.75, and the one with default
    // parameters adds nothing.
    EXPECT_NEAR(game.getCamera()->getPosition().y, 31 * 0.75f, 1e-3);
    game.stopAllShake();
    EXPECT_THAT(game.getPos(), isAbout(Vector3(0, 0, -10)));
}

TEST(GameCamera, YieldsToAnActiveFreeCamera) {
    struct : cam::IFreeCamera {
        bool isActive() const override { return active; }
        void update(float dt, cam::Camera& camera) override { camera.setPosition({dt, 0, 0}); }
        bool active = true;
    } freeCamera;
    cam::GameCamera::freeCamera = &freeCamera;
    cam::GameCamera game;
    game.startShaker({.time = 1, .amplitude = 4, .count = 1});

    // The shaker's clock stands still meanwhile. Had it received these 5 seconds it would be over,
    // but the next quarter second finds it at its first peak of 3.
    game.update(5);
    EXPECT_THAT(game.getPos(), isAbout(Vector3(5, 0, 0)));
    freeCamera.active = false;
    game.update(0.25f);
    EXPECT_THAT(game.getCamera()->getPosition(), isAbout(Vector3(5, 3, 0)));
    // The pointer is static and would otherwise outlive the local object it points to.
    cam::GameCamera::freeCamera = nullptr;
}

} // namespace

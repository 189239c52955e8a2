/*
 * Covers the glowing trail behind a finger, first alone and then as driven by the game's input.
 * The first fixture feeds points in pixels straight into one trail and looks at its points,
 * colour, vertices and rendered picture. The second sends touches through the touch screen and the
 * game's update, then draws by emitting the render event that the game connects to. Time passes
 * only through the update calls, so the step lengths decide how much a trail shrinks or fades.
 */
#include "game/gm/FrameEvents.h"
#include "game/input/GameInput.h"
#include "game/input/Utilities.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <gmock/gmock.h>

namespace {

using input::FingerTrail;
using support::isNear;

constexpr float width = 256;
constexpr float height = 128;
constexpr support::Rgb black{0, 0, 0};

class Trails : public testing::Test {
protected:
    // Converts pixels to the fractions of the screen that a trail expects.
    void add(float x, float y, inp::Finger finger = 1) {
        FingerTrail::Touch touch{};
        touch.finger = finger;
        touch.x = x / width;
        touch.y = y / height;
        trail.addPoint(touch);
    }

    uint32_t drawnVertices() {
        // The ribbon is read after rendering, so that it reflects the points added since the last
        // draw.
        trail.render();
        return trail.getRibbon().getVertexCount();
    }

    support::GlScreen screen{256, 128};
    /// 16 pixels wide, so that drawn points are 6.4 apart.
    FingerTrail trail{0.125f, {}, 0x80FF8000};
};

TEST_F(Trails, AddTheirColourInABandAlongThePath) {
    screen.nextFrame(0xFF000040);
    for (float x = 40; x <= 200; x += 10) {
        add(x, 30);
    }
    for (float y = 40; y <= 100; y += 10) {
        add(200, y);
    }
    trail.render();
    support::Picture const picture = screen.capture();
    for (auto const& [x, y] : {std::pair(42, 23), {100, 37}, {193, 98}, {207, 70}}) {
        // The trail adds its colour to the background: 0xFF8000 at half alpha is (128, 64, 0), and
        // the blue 64 shows through. These points lie within 8 pixels of the path, half the width;
        // those below lie 9 or more to the side, or beyond an end.
        EXPECT_THAT(picture.at(x, y), isNear({128, 64, 64})) << x << ' ' << y;
    }
    for (auto const& [x, y] : {std::pair(38, 30), {100, 20}, {100, 39}, {200, 102}, {210, 70}}) {
        EXPECT_THAT(picture.at(x, y), isNear({0, 0, 64})) << x << ' ' << y;
    }
}

TEST_F(Trails, NeedTwoDistantPointsAndNeverOutgrowTheirVertices) {
    add(10, 10);
    add(10, 10);
    trail.update(0.01f);
    // 6 pixels from the last point is less than the spacing of 6.4, so there is still nothing to
    // draw.
    add(16, 10);
    EXPECT_EQ(drawnVertices(), 0u);
    add(30, 10, 2);
    add(40, 10, 2);
    // Two points with two vertices each: the change of finger dropped what the first one had left.
    EXPECT_EQ(drawnVertices(), 4u);
    for (int step = 0; step < 2000; ++step) {
        add(static_cast<float>(step % 20) * 10, static_cast<float>(step / 20), 2);
    }
    // Two vertices for each of 2000 points would be about 4000, so the count shows the limit at
    // work.
    EXPECT_EQ(drawnVertices(), 426u);
}

TEST_F(Trails, ShrinkToOnePointUnlessLockedOrCutShort) {
    auto const pointsAfter = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            trail.update(0.12f);
        }
        return trail.getPointCount();
    };
    // One point is added per 0.12 seconds, and of the ten only the newest five are still alive at
    // the end.
    for (float x = 0; x < 100; x += 10) {
        add(x, 0);
        pointsAfter(1);
    }
    EXPECT_EQ(trail.getPointCount(), 5u);
    trail.lock();
    EXPECT_EQ(pointsAfter(20), 5u);
    trail.unlock();
    // A trail that merely ages keeps its last point, however long it waits.
    EXPECT_EQ(pointsAfter(20), 1u);

    add(0, 0);
    add(10, 0);
    trail.fastDie();
    EXPECT_EQ(pointsAfter(1), 1u);
}

// A locked trail loses no points, so keeping a new one for each frame of a resting finger would
// make it grow without end.
TEST_F(Trails, DoNotGrowUnderAFingerThatRestsWhileTheyAreLocked) {
    trail.lock();
    auto const hold = [&](float x, int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            add(x, 0);
            trail.update(0.02f);
        }
    };
    for (float x = 0; x < 100; x += 10) {
        hold(x, 1);
    }
    // Lets the trail settle before it is measured; the 1000 frames that follow must change
    // nothing.
    hold(100, 100);
    uint32_t const count = trail.getPointCount();
    uint32_t const vertices = drawnVertices();
    hold(100, 1000);
    EXPECT_EQ(trail.getPointCount(), count);
    EXPECT_EQ(drawnVertices(), vertices);
}

TEST_F(Trails, FadeInASecondAndStayTransparent) {
    add(0, 0);
    trail.enableAlphaDying();
    trail.update(0.75f);
    // A quarter of the second is left, and a quarter of 0x80 is 0x20. Past the full second alpha
    // stops at zero instead of wrapping, and even the last point goes.
    EXPECT_EQ(trail.getColor(), 0x20FF8000u);
    EXPECT_EQ(trail.getPointCount(), 1u);
    trail.update(0.75f);
    EXPECT_EQ(trail.getColor(), 0x00FF8000u);
    EXPECT_EQ(trail.getPointCount(), 0u);

    // Restores the alpha that the finished fade has used up.
    trail.setWidthAndColor(0.125f, 0x80FF8000);
    trail.enableAlphaDying();
    trail.update(0.5f);
    add(0, 0, 2);
    trail.update(0.25f);
    // Half a second of fading leaves 0x40, and the update after the new finger takes nothing more
    // off.
    EXPECT_EQ(trail.getColor(), 0x40FF8000u) << "another finger stops the fade";
}

TEST_F(Trails, AreMeasuredUpToTheFirstSharpTurn) {
    EXPECT_EQ(trail.getLength(), 0);
    add(0, 100);
    add(0, 0);
    add(48, 20);
    add(112, 20);
    // Counted back from the newest point: 64, then 52 for the step of (48, 20). The 100 before
    // that is left out, since the path turns back sharply there.
    EXPECT_FLOAT_EQ(trail.getLength(), (52 + 64) / width);
    // Repeating the newest point brings the length to 0.
    add(112, 20);
    EXPECT_EQ(trail.getLength(), 0);
}

class GameInput : public testing::Test {
protected:
    GameInput() {
        builder::TextureBuilder("red", builder::Texels::filled(2, 2, 0xFFFF0000)).writeTo(data.path());
        // Green at the head of a trail, and blue at its tail.
        builder::TextureBuilder("ends", builder::Texels::fromArgb(2, 1, {0xFF0000FF, 0xFF00FF00}))
            .writeTo(data.path());
    }

    void frame() {
        fingers.update();
        game.update(0.01f);
    }

    support::Picture draw() {
        screen.nextFrame();
        // The game draws its trails from this event, so a picture stays black while it is not
        // connected.
        renderEvent->emit(nullptr);
        return screen.capture();
    }

    static constexpr gfx::Color white{1, 1, 1, 1};

    support::GlScreen screen{256, 128};
    support::DataFolder data;
    support::TouchScreen fingers;
    // Comes before the game, which connects to it, and so is destroyed after it.
    cstl::ScopedSingleton<gm::RenderEvent> renderEvent;
    // The qualifier is needed: in here, plain GameInput names the fixture.
    input::GameInput game;
};

TEST_F(GameInput, AnswersForTheFirstFingerThatFits) {
    EXPECT_EQ(input::getScreenScale(), 0.125f);
    fingers.press(1, 0.1f, 0.2f);
    fingers.release(1, 0.1f, 0.2f);
    frame();
    EXPECT_FALSE(game.isTouchPressed());
    // A tap within one frame leaves no finger down, so the held position is zero, but the position
    // of the press is still reported.
    EXPECT_EQ(game.getTouchPos(), math::v2Zero);
    EXPECT_EQ(game.getTouchFrontPos(), math::Vector2(0.1f, 0.2f));

    fingers.press(2, 0.3f, 0.4f);
    frame();
    fingers.press(3, 0.5f, 0.6f);
    frame();
    // Finger 2 is held and finger 3 has just come down: the first answers for the held position,
    // the second for the new press. One frame later nobody is new.
    EXPECT_EQ(game.getTouchPos(), math::Vector2(0.3f, 0.4f));
    EXPECT_EQ(game.getTouchFrontPos(), math::Vector2(0.5f, 0.6f));
    frame();
    EXPECT_TRUE(game.isTouchPressed());
    EXPECT_FALSE(game.isTouchFront());
    EXPECT_EQ(game.getTouchLength(2), 0);
}

TEST_F(GameInput, TrailsFollowFingersWhileEnabledAndSurviveAMissingTexture) {
    support::LogCapture log;
    game.updateTrail(0.125f, "Textures/red.tex", white);
    // Updating a trail that was never set does not start drawing, and setting it twice connects
    // only once.
    EXPECT_EQ(renderEvent->connectionCount(), 0u);
    game.setTrail(0.125f, "Textures/red.tex", white);
    game.setTrail(0.125f, "Textures/red.tex", white);
    EXPECT_EQ(renderEvent->connectionCount(), 1u);

    game.enableTrail(true);
    fingers.press(4, 0.25f, 0.25f);
    fingers.press(9, 0.25f, 0.75f);
    frame();
    fingers.move(4, 0.5f, 0.25f);
    fingers.move(9, 0.75f, 0.75f);
    frame();
    game.enableTrail(false);
    fingers.move(4, 1, 0.25f);
    frame();
    // Finger 4 went on to x = 1 after trails were disabled, so its length stays at 0.5 - 0.25. The
    // maximum is that of finger 9, 0.75 - 0.25.
    EXPECT_EQ(game.getTouchLength(4), 0.25f);
    EXPECT_EQ(game.getCurrentMaxTrailLength(), 0.5f);

    game.setTrail(0.5f, "Textures/missing.tex", white);
    game.updateTrail(0.5f, nullptr, white);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Failed to load texture from file Textures/missing.tex"));
    EXPECT_THAT(draw().at(100, 32), isNear({255, 0, 0}));
    // The path runs along y = 32. A width of 0.5 would reach 32 pixels to either side and colour y
    // = 44, so black here shows that both failed calls left the old width as well as the old
    // texture.
    EXPECT_THAT(draw().at(100, 44), isNear(black));

    game.updateTrail(0.25f, "Textures/ends.tex", {1, 1, 1, 0.5f});
    support::Picture const picture = draw();
    // With a width of 0.25 the band reaches 16 pixels, enough for y = 44, and alpha 0.5 halves the
    // colours. Near the head at x = 128 it is green, near the tail at 64 blue.
    EXPECT_THAT(picture.at(126, 44), isNear({0, 128, 0}));
    EXPECT_THAT(picture.at(66, 44), isNear({0, 0, 128}));
}

TEST_F(GameInput, EachFingerDrawsATrailOfItsOwnHoweverOftenItsIdComesBack) {
    game.setTrail(0.125f, "Textures/red.tex", white);
    game.enableTrail(true);
    fingers.press(0, 0.125f, 0.5f);
    frame();
    fingers.move(0, 0.5f, 0.5f);
    frame();
    fingers.release(0, 0.5f, 0.5f);
    frame();
    frame();
    EXPECT_EQ(game.getTouchLength(0), 0.375f) << "it can still be measured";

    fingers.press(0, 0.75f, 0.5f);
    fingers.update();
    // The length has to be reset as soon as the touch is known, before the game's own update.
    EXPECT_EQ(game.getTouchLength(0), 0) << "for the scripts that hear of the press";
    game.update(0.01f);
    EXPECT_EQ(game.getTouchLength(0), 0);
    // Neither the old trail nor a line joining it to the new press may be drawn.
    EXPECT_EQ(draw().count({255, 0, 0}, {0, 0, 256, 128}), 0);

    fingers.move(0, 0.25f, 0.5f);
    frame();
    fingers.release(0, 0.25f, 0.5f);
    frame();
    fingers.press(0, 0.75f, 0.5f);
    fingers.release(0, 0.75f, 0.5f);
    frame();
    frame();
    // Without a reset the previous trail of 0.5 would be measured here.
    EXPECT_EQ(game.getTouchLength(0), 0) << "for a tap within one frame";
}

} // namespace

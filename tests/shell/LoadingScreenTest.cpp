/*
 * Checks that the loading screen goes on drawing its movie from another thread while the UI thread
 * is blocked inside an update. `Movie` stands in for the real one and records what the drawing
 * thread does with it. The script changes shared fields only between `lockFlash` and
 * `unlockFlash`, and waits for frames with the lock released, or none would come. Other tests
 * cover changing movies, unbalanced locks, the background and the timing of updates.
 */
#include "game/gm/LoadingScreen.h"

#include "tests/shell/ShellFixture.h"
#include "tests/support/WaitUntil.h"
#include "thread/Stopwatch.h"
#include "thread/Thread.h"

#include <GLES2/gl2.h>

#include <array>
#include <atomic>

using support::waitUntil;

namespace {

using Pixel = std::array<uint8_t, 4>;

/// Its plain fields are what a script would touch under `lockFlash`.
struct Movie {
    void update(float seconds) { played += seconds; }

    void render() {
        thread = thread::getCurrentThreadId();
        if (texture != 0) {
            shown = firstTexel();
        }
        // Raised last, so a thread that sees the new count also finds the other fields of that
        // frame written.
        ++frames;
    }

    Pixel firstTexel() const {
        // OpenGL ES 2 can't read a texture directly, so it is attached to a temporary framebuffer
        // and read from there.
        GLuint framebuffer = 0;
        Pixel texel{};
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, texel.data());
        glDeleteFramebuffers(1, &framebuffer);
        return texel;
    }

    [[nodiscard]] bool waitForFrames(int count) {
        // The goal is relative to the frames at the time of the call, so earlier ones don't count.
        return waitUntil([this, goal = frames + count] { return frames >= goal; });
    }

    float played = 0;
    thread::ThreadId thread = 0;
    GLuint texture = 0;
    Pixel shown{};
    std::atomic<int> frames = 0;
};

class LoadingScreen : public ShellFixture {
protected:
    LoadingScreen() {
        onRender = [this] { ++gameFrames; };
        // Ends the screen even when a test leaves it on, before `movie` is destroyed.
        onTerm = gm::loadingScreenEnd;
    }

    /// Holds the UI thread inside one update, as a loading script does, and lets one more frame follow.
    void runInsideAnUpdate(std::function<void()> script) {
        onUpdate = [&](float) {
            // The exchange empties `script`, so it runs in the first update only and the second
            // one ends the program.
            if (auto const once = std::exchange(script, nullptr)) {
                once();
            } else {
                shell::requestTermination(0);
            }
        };
        EXPECT_EQ(run(), 0);
    }

    Movie movie;
    int gameFrames = 0;
};

} // namespace

TEST_F(LoadingScreen, KeepsDrawingWhileTheUiThreadIsBlockedAndUploads) {
    Pixel const orange = {255, 128, 0, 255};
    runInsideAnUpdate([&] {
        gm::loadingScreenBegin(&movie);
        ASSERT_TRUE(movie.waitForFrames(3));

        gm::lockFlash();
        glGenTextures(1, &movie.texture);
        glBindTexture(GL_TEXTURE_2D, movie.texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, orange.data());
        // Hands the upload to the driver before the lock is released, since the drawing thread
        // uses the texture from its own context.
        glFlush();
        gm::unlockFlash();

        ASSERT_TRUE(movie.waitForFrames(2));
        gm::loadingScreenEnd();
    });
    EXPECT_NE(movie.thread, thread::getCurrentThreadId());
    EXPECT_GT(movie.played, 0);
    EXPECT_EQ(movie.shown, orange);
    // The screen has ended, so the game draws a frame after the script; the next test leaves it on
    // and gets none.
    EXPECT_EQ(gameFrames, 1);
}

TEST_F(LoadingScreen, KeepsItsMovieUntilThatIsChangedOrDestroyed) {
    runInsideAnUpdate([&] {
        auto other = std::make_unique<Movie>();
        gm::loadingScreenBegin(&movie);
        // The screen is already on, so this must not replace its movie, and forgetting a movie
        // that isn't shown must change nothing.
        gm::loadingScreenBegin(other.get());
        gm::loadingScreenForget(other.get());
        ASSERT_TRUE(movie.waitForFrames(2));
        EXPECT_EQ(other->frames, 0);

        gm::loadingScreenChange(other.get());
        ASSERT_TRUE(other->waitForFrames(2));

        // Static so that the painter needs no capture.
        static std::atomic<int> emptyFrames;
        emptyFrames = 0;
        gm::lockFlash();
        gm::loadingScreenForget(other.get());
        // Read under the same lock that forgets the movie, so no frame can slip in between. The
        // painter then goes on with an empty movie, and `other` can be destroyed while the screen
        // is still on.
        int const framesOfOther = other->frames;
        gm::setLoadingScreenPainter([](gm::LoadingMovie const& shown) {
            shown.render();
            ++emptyFrames;
        });
        gm::unlockFlash();
        ASSERT_TRUE(waitUntil([] { return emptyFrames >= 2; }));
        EXPECT_EQ(other->frames, framesOfOther);
    });
    EXPECT_EQ(gameFrames, 0);
}

TEST_F(LoadingScreen, EndsAlthoughTheScriptStillHoldsItsLocks) {
    runInsideAnUpdate([&] {
        // Unlocking without a lock, before and after the start, must do no harm.
        gm::unlockFlash();
        gm::loadingScreenBegin(&movie);
        gm::unlockFlash();
        gm::lockFlash();
        gm::lockFlash();
        gm::loadingScreenEnd();
        EXPECT_FALSE(gm::isLoadingOn());

        // The two locks left over must not stop the drawing when the screen starts again.
        gm::loadingScreenBegin(&movie);
        ASSERT_TRUE(movie.waitForFrames(1));
        gm::loadingScreenEnd();
    });
    EXPECT_EQ(gameFrames, 1);
}

TEST_F(LoadingScreen, GoesOnWhereItsMovieWasHeld) {
    runInsideAnUpdate([&] {
        gm::loadingScreenBegin(&movie);
        ASSERT_TRUE(movie.waitForFrames(1));
        gm::lockFlash();
        thread::sleep(1000);
        float const playedBefore = movie.played;
        timer::Stopwatch sinceUnlock;
        gm::unlockFlash();
        ASSERT_TRUE(movie.waitForFrames(1));
        gm::lockFlash();
        // The second spent under the lock must not be made up for: the movie may advance by the
        // real time since the unlock and at most a quarter of a second more.
        EXPECT_LE(movie.played - playedBefore, 0.25f + sinceUnlock.lap());
        gm::loadingScreenEnd();
    });
}

TEST_F(LoadingScreen, SurvivesTheBackgroundAndTheEndWhileLocked) {
    static bool wasAway;
    wasAway = false;
    auto const noteAbsence = [] { wasAway = true; };
    shell::becomeBackgroundEvent.connect(noteAbsence);
    onInit = [&] {
        gm::loadingScreenBegin(&movie);
        // Stays locked through the background and back, so no frame may be drawn until the update
        // unlocks it.
        gm::lockFlash();
    };
    onUpdate = [&](float) {
        if (wasAway) {
            EXPECT_EQ(movie.frames, 0);
            gm::unlockFlash();
            EXPECT_TRUE(movie.waitForFrames(2));
            // Locked again on purpose, so that the program ends with the lock held.
            gm::lockFlash();
            shell::requestTermination(0);
        }
    };
    EXPECT_EQ(run("5 background\n10 foreground"), 0);
    shell::becomeBackgroundEvent.disconnect(noteAbsence);
}

TEST_F(LoadingScreen, TheLoadingIsNoTimeForWhatItHasLoaded) {
    timer::Stopwatch sinceFirstPicture;
    onUpdate = [&](float elapsed) {
        if (gameFrames > 0) {
            // The stopwatch restarts with every picture, so an update that also counted the time
            // spent loading would exceed it.
            EXPECT_LE(elapsed, sinceFirstPicture.lap());
            shell::requestTermination(0);
            return;
        }
        gm::loadingScreenBegin(&movie);
        ASSERT_TRUE(movie.waitForFrames(1));
        gm::loadingScreenEnd();
        // The scene's own script may load more.
        thread::sleep(1);
    };
    onRender = [&] {
        ++gameFrames;
        sinceFirstPicture.lap();
    };
    EXPECT_EQ(run(), 0);
}

TEST_F(LoadingScreen, AnUpdateThatDoesntPresentLastsAMillisecond) {
    constexpr int count = 50;
    // Pacing has to be on for this test.
    unsetenv("OSP_UNPACED");
    int updates = 0;
    timer::Stopwatch clock;
    onUpdate = [&](float) {
        if (updates++ == 0) {
            gm::loadingScreenBegin(&movie);
            clock.lap();
        } else if (updates == count) {
            // The counter is already raised here, so this is the 50th update, 49 intervals after
            // the first. Requiring 48 ms leaves one interval of slack.
            EXPECT_GE(clock.microsecondsInLap(), (count - 2) * 1000);
            shell::requestTermination(0);
        }
    };
    EXPECT_EQ(run(), 0);
}

#include "game/gm/LoadingScreen.h"

#include "shell/Main.h"
#include "thread/Stopwatch.h"
#include "thread/Thread.h"

#include <algorithm>
#include <atomic>
#include <optional>

namespace gm {
namespace {

namespace shell = crt::ext::main;

/// In seconds. The movie doesn't run on while a script holds it still, or the application is in the
/// background.
constexpr float longestMovieStep = 0.25f;

struct LoadingScreen {
    explicit LoadingScreen(LoadingMovie movie) : movie(movie) {}

    shell::RenderCallback const savedRender = shell::getRenderCallback();
    timer::Stopwatch movieClock;

    thread::CriticalSection movieLock;
    LoadingMovie movie;
    /// Lets the UI thread in although the render thread asks again as soon as it has let go.
    std::atomic<bool> uiThreadWaits = false;
    int scriptLocks = 0;
};

/// Comes and goes only while the render thread doesn't run.
std::optional<LoadingScreen> screen;

void (*painter)(LoadingMovie const&) = [](LoadingMovie const& movie) { movie.render(); };

/// A script may hold the lock across frames, even while the application leaves the foreground or ends, so the
/// render thread can't simply block on it.
bool lockUnlessStopping() {
    while (screen->uiThreadWaits || !screen->movieLock.tryLock()) {
        if (shell::isRenderThreadStopping()) {
            return false;
        }
        thread::sleep(1);
    }
    return true;
}

void renderLoadingScreen() {
    if (lockUnlessStopping()) {
        screen->movie.update(std::min(screen->movieClock.lap(), longestMovieStep));
        painter(screen->movie);
        screen->movieLock.unlock();
    }
}

} // namespace

void LoadingMovie::update(float seconds) const {
    if (_movie) {
        _update(_movie, seconds);
    }
}

void LoadingMovie::render() const {
    if (_movie) {
        _render(_movie);
    }
}

void setLoadingScreenPainter(void (*paint)(LoadingMovie const& movie)) {
    painter = paint;
}

void loadingScreenBegin(LoadingMovie movie) {
    if (!screen) {
        screen.emplace(movie);
    }
    shell::setRenderCallback(renderLoadingScreen);
    shell::setAsyncRendering(true);
}

void loadingScreenChange(LoadingMovie movie) {
    if (screen) {
        lockFlash();
        screen->movie = movie;
        unlockFlash();
    }
}

void loadingScreenEnd() {
    if (screen) {
        while (screen->scriptLocks > 0) {
            unlockFlash();
        }
        shell::setAsyncRendering(false);
        shell::setRenderCallback(screen->savedRender);
        screen.reset();
        shell::restartFrameClock();
    }
}

bool isLoadingOn() {
    return screen.has_value();
}

void lockFlash() {
    if (screen) {
        screen->uiThreadWaits = true;
        screen->movieLock.lock();
        screen->uiThreadWaits = false;
        ++screen->scriptLocks;
    }
}

void unlockFlash() {
    if (screen && screen->scriptLocks > 0) {
        --screen->scriptLocks;
        screen->movieLock.unlock();
    }
}

void loadingScreenForget(void const* movie) {
    if (screen && screen->movie.is(movie)) {
        loadingScreenChange({});
    }
}

} // namespace gm

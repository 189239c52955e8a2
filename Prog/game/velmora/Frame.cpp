#include "game/velmora/Frame.h"

#include "asset/AssetManager.h"
#include "debug/Renderer.h"
#include "game/ap/Manager.h"
#include "game/avatar/GameAvatarRenderer.h"
#include "game/cam/GameCamera.h"
#include "game/dbg/CheatInput.h"
#include "game/dbg/FpsMeter.h"
#include "game/gm/AppStatus.h"
#include "game/gm/Application.h"
#include "game/gm/FrameEvents.h"
#include "game/gm/GameTimer.h"
#include "game/gm/LoadingScreen.h"
#include "game/gm/ProcessInput.h"
#include "game/inp/Manager.h"
#include "game/inp/TouchDevice.h"
#include "game/input/GameInput.h"
#include "game/net/Manager.h"
#include "game/reloader/ScriptReloader.h"
#include "game/swfview/SwfDebugView.h"
#include "game/ui/InputProxy.h"
#include "game/velmora/MovieSetup.h"
#include "game/velmora/Scripts.h"
#include "gfx/rhw/Device.h"
#include "gmd/Manager.h"
#include "part/ext/Manager.h"
#include "rend/FastHUDRenderer.h"
#include "shell/Main.h"
#include "sound2/SoundEngine.h"
#include "stats/StatManager.h"
#include "swf/FlashManager.h"
#include "swf/PlayerLock.h"
#include "threadutil/CallbackExecutor.h"
#include "trace/Tracer.h"

#include <cstdlib>

/// Makes a call, which the profiler shows as a scope named after its text.
#define PROFILED(...) (static_cast<void>(tq::trace::NamedScope(#__VA_ARGS__)), __VA_ARGS__)

namespace gm {
namespace {

/// Movies above it play without being drawn.
constexpr uint32_t topMovieLevel = 100;

/// False when the game can't go on.
bool restartScriptsAsRequested() {
    // Answers that wait are for the old scripts, which can't ask for a second restart now.
    net::Manager::instance()->update();
    // Cleared first, so that the new scripts can ask again.
    getApp()->setScriptRestartRequested(false);
    return restartScripts();
}

void updateInput(float elapsed) {
    if (inp::Manager::instance()) {
        PROFILED(inp::Manager::instance()->update());
    }
    if (ProcessInput::enableInput) {
        PROFILED(ui::InputProxy::instance()->update(elapsed));
    }
}

void updateDebugLayers(float elapsed) {
    if (gmd::Manager::instance()) {
        unsigned const mode = getApp()->IsIdle() ? gmd::Manager::TimeIdle : gmd::Manager::TimeRunning;
        PROFILED(gmd::Manager::instance()->tick(elapsed, mode));
    }
    if (stats::StatManager::instance()) {
        for (inp::TouchDevice::TouchRecord const& touch : inp::currentTouches()) {
            if (touch.isNew()) {
                stats::StatManager::instance()->touch(touch.position());
            }
        }
        PROFILED(stats::StatManager::instance()->update(elapsed));
    }
}

/// True while there is a free camera that is active, for which the rest of the game stands still.
bool updateFreeCamera(float elapsed) {
    cam::IFreeCamera* const freeCamera = cam::GameCamera::freeCamera;
    if (!freeCamera) {
        return false;
    }
    PROFILED(freeCamera->update(elapsed, *cam::GameCamera::instance()->getCamera()));
    return freeCamera->isActive();
}

/// What stands still while the game is idle.
void updateWorld(float elapsed) {
    PROFILED(gm_time::Timer::instance()->update(elapsed));
    PROFILED(asset::AssetManager::instance()->update(elapsed));
    if (!isLoadingOn()) {
        PROFILED(part::ext::Manager::instance()->update(elapsed));
    }
    PROFILED(ap::Manager::instance()->update(elapsed));
    PROFILED(input::GameInput::instance()->update(elapsed));
    PROFILED(vfx::TimerEvent::instance()->emit(elapsed));
}

void beginPicture() {
    dbg::FpsMeter::instance()->beginRender();
    gfx::rhw::Device& device = *gfx::rhw::Device::instance();
    device.setRenderTarget(device.getBackBufferTarget(), nullptr);
    device.clear(device.ClearColor, 0, 1, 0);
    updateFontViewport();
}

void endPicture() {
    gfx::rhw::Device::instance()->resetRenderTargets();
    dbg::FpsMeter::instance()->endRender();
}

void renderDebugLayers(cam::Camera* camera) {
    if (gmd::Manager::instance()) {
        PROFILED(gmd::Manager::instance()->render(camera));
    }
    if (debug::Renderer::instance()) {
        PROFILED(debug::Renderer::instance()->render());
    }
    if (swf::SwfDebugView::instance()) {
        PROFILED(swf::SwfDebugView::instance()->render());
    }
}

} // namespace

void update(float elapsed) {
    tq::trace::NamedScope const scope("gm::update");
    // If so, this time has passed behind the loading screen, and not for what comes out from it.
    bool const wasLoading = isLoadingOn();
    bool const isRestart = getApp()->isScriptRestartRequested();
    if (isRestart && !restartScriptsAsRequested()) {
        crt::ext::main::requestTermination(EXIT_FAILURE);
        return;
    }
    // The last frame may have waited for a server before the restart. That was the old scripts' time.
    if (isRestart || appStatus::AppStatus::instance()->isJustResumed()) {
        elapsed = 0;
    }
    dbg::FpsMeter::instance()->beginUpdate(elapsed);
    PROFILED(threadutil::CallbackExecutor::instance()->process());
    PROFILED(avatar::GameAvatarRenderer::instance()->update());
    PROFILED(lua::ScriptReloader::instance()->update(elapsed));
    updateInput(elapsed);
    if (!isLoadingOn()) {
        PROFILED(swf::FlashManager::instance()->update(wasLoading ? 0 : elapsed));
    }
    PROFILED(getApp()->updateFrame(elapsed));
    if (wasLoading && !isLoadingOn()) {
        elapsed = 0;
    }
    updateDebugLayers(elapsed);
    PROFILED(sound2::SoundEngine::update());
    PROFILED(cam::GameCamera::instance()->update(elapsed));
    if (updateFreeCamera(elapsed)) {
        return;
    }
    if (!getApp()->IsIdle()) {
        updateWorld(elapsed);
    }
    PROFILED(net::Manager::instance()->update());
    PROFILED(appStatus::AppStatus::instance()->update(elapsed));
    dbg::FpsMeter::instance()->endUpdate();
    PROFILED(dbg::CheatInput::instance()->update(elapsed));
}

void render() {
    tq::trace::NamedScope const scope("gm::render");
    cam::Camera* const camera = cam::GameCamera::instance()->getCamera();
    beginPicture();
    PROFILED(asset::AssetManager::instance()->render(camera));
    PROFILED(part::ext::Manager::instance()->render(camera));
    PROFILED(ap::Manager::instance()->render(camera));
    PROFILED(swf::FlashManager::instance()->render(0, topMovieLevel, true));
    renderDebugLayers(camera);
    PROFILED(RenderEvent::instance()->emit(camera));
    if (stats::StatManager::instance()) {
        PROFILED(stats::StatManager::instance()->render());
    }
    endPicture();
}

void paintLoadingScreen(LoadingMovie const& movie) {
    beginPicture();
    {
        // A touch on the UI thread meets the whole movie, the last picture or this one.
        swf::PlayerLock const lock;
        swf::FlashManager::resetHitTester();
        movie.render();
    }
    rend::FastHUDRenderer::instance()->flush();
    cam::Camera camera = cam::GameCamera::instance()->snapshot();
    renderDebugLayers(&camera);
    endPicture();
}

} // namespace gm

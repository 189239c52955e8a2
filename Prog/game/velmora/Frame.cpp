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
#include "threadutil/CallbackExecutor.h"

#include <cstdlib>

namespace gm {
namespace {

/// Movies above it play without being drawn.
constexpr uint32_t topMovieLevel = 100;

/// False when the game can't go on.
bool restartScriptsIfRequested() {
    if (!getApp()->isScriptRestartRequested()) {
        return true;
    }
    // Cleared first, so that the new scripts can ask again.
    getApp()->setScriptRestartRequested(false);
    return restartScripts();
}

void updateInput(float elapsed) {
    if (inp::Manager* const devices = inp::Manager::instance()) {
        devices->update();
    }
    if (ProcessInput::enableInput) {
        ui::InputProxy::instance()->update(elapsed);
    }
}

void updateDebugLayers(float elapsed) {
    if (gmd::Manager* const drawing = gmd::Manager::instance()) {
        drawing->tick(elapsed, getApp()->IsIdle() ? gmd::Manager::TimeIdle : gmd::Manager::TimeRunning);
    }
    if (stats::StatManager* const statistics = stats::StatManager::instance()) {
        for (inp::TouchDevice::TouchRecord const& touch : inp::currentTouches()) {
            if (touch.isNew()) {
                statistics->touch(touch.position());
            }
        }
        statistics->update(elapsed);
    }
}

/// True while there is a free camera that is active, for which the rest of the game stands still.
bool updateFreeCamera(float elapsed) {
    cam::IFreeCamera* const freeCamera = cam::GameCamera::freeCamera;
    if (!freeCamera) {
        return false;
    }
    freeCamera->update(elapsed, *cam::GameCamera::instance()->getCamera());
    return freeCamera->isActive();
}

/// What stands still while the game is idle.
void updateWorld(float elapsed) {
    gm_time::Timer::instance()->update(elapsed);
    asset::AssetManager::instance()->update(elapsed);
    if (!isLoadingOn()) {
        part::ext::Manager::instance()->update(elapsed);
    }
    ap::Manager::instance()->update(elapsed);
    input::GameInput::instance()->update(elapsed);
    vfx::TimerEvent::instance()->emit(elapsed);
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
    if (gmd::Manager* const drawing = gmd::Manager::instance()) {
        drawing->render(camera);
    }
    if (debug::Renderer* const renderer = debug::Renderer::instance()) {
        renderer->render();
    }
    if (swf::SwfDebugView* const view = swf::SwfDebugView::instance()) {
        view->render();
    }
}

} // namespace

void update(float elapsed) {
    if (!restartScriptsIfRequested()) {
        crt::ext::main::requestTermination(EXIT_FAILURE);
        return;
    }
    if (appStatus::AppStatus::instance()->isJustResumed()) {
        elapsed = 0;
    }
    dbg::FpsMeter::instance()->beginUpdate(elapsed);
    threadutil::CallbackExecutor::instance()->process();
    avatar::GameAvatarRenderer::instance()->update();
    lua::ScriptReloader::instance()->update(elapsed);
    updateInput(elapsed);
    if (!isLoadingOn()) {
        swf::FlashManager::instance()->update(elapsed);
    }
    getApp()->updateFrame(elapsed);
    updateDebugLayers(elapsed);
    sound2::SoundEngine::update();
    cam::GameCamera::instance()->update(elapsed);
    if (updateFreeCamera(elapsed)) {
        return;
    }
    if (!getApp()->IsIdle()) {
        updateWorld(elapsed);
    }
    net::Manager::instance()->update();
    appStatus::AppStatus::instance()->update(elapsed);
    dbg::FpsMeter::instance()->endUpdate();
    dbg::CheatInput::instance()->update(elapsed);
}

void render() {
    cam::Camera* const camera = cam::GameCamera::instance()->getCamera();
    beginPicture();
    asset::AssetManager::instance()->render(camera);
    part::ext::Manager::instance()->render(camera);
    ap::Manager::instance()->render(camera);
    swf::FlashManager::instance()->render(0, topMovieLevel, true);
    renderDebugLayers(camera);
    RenderEvent::instance()->emit(camera);
    if (stats::StatManager* const statistics = stats::StatManager::instance()) {
        statistics->render();
    }
    endPicture();
}

void paintLoadingScreen(LoadingMovie const& movie) {
    beginPicture();
    swf::FlashManager::resetHitTester();
    movie.render();
    rend::FastHUDRenderer::instance()->flush();
    cam::Camera camera = cam::GameCamera::instance()->snapshot();
    renderDebugLayers(&camera);
    endPicture();
}

} // namespace gm

/*
 * Builds the ordered list of modules that the game starts, each step pairing a start with its stop
 * where there is something to undo. Steps stop in reverse order, so a module's place decides both
 * what it may use at its start and what is still there when it ends. The small functions above the
 * list wrap the starts that need more than one call. The list prepares the Lua state, but the
 * start-up script is run elsewhere.
 */
#include "game/velmora/StartupList.h"

#include "asset/AssetManager.h"
#include "datacompile/ClassesTable.h"
#include "font3/DatamngFontProvider.h"
#include "game/ap/Manager.h"
#include "game/avatar/FacebookAvatarRenderer.h"
#include "game/avatar/GameAvatarRenderer.h"
#include "game/bugReport/BugReport.h"
#include "game/cam/GameCamera.h"
#include "game/dbg/CheatInput.h"
#include "game/dbg/FpsMeter.h"
#include "game/gameSocial/Social.h"
#include "game/gm/AppStatus.h"
#include "game/gm/FrameEvents.h"
#include "game/gm/GameTimer.h"
#include "game/input/GameInput.h"
#include "game/input/KeyboardManager.h"
#include "game/model/Manager.h"
#include "game/music/MusicController.h"
#include "game/net/PostToScripts.h"
#include "game/net/http/AsyncSendQueue.h"
#include "game/notify/GameNotify.h"
#include "game/propertyStorage/StorageManager.h"
#include "game/reloader/ScriptReloader.h"
#include "game/social/SocialNetworkUserPool.h"
#include "game/ui/InputProxy.h"
#include "game/velmora/MovieSetup.h"
#include "game/velmora/Scripts.h"
#include "game/vfx/EffectSystem.h"
#include "gfx/LineRenderer/LineRenderer.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/StateManager.h"
#include "gmd/Manager.h"
#include "lua/debugger/Host.h"
#include "lua/system/System.h"
#include "luax/InteropManager.h"
#include "os/tizen/LocalNotificationManager.h"
#include "part/ext/Manager.h"
#include "platform/host/Environment.h"
#include "rend/FastHUDRenderer.h"
#include "shell/Main.h"
#include "sound2/SoundEngine.h"
#include "swf/prick/Pricker.h"
#include "threadutil/CallbackExecutor.h"
#include "vectorfont/VectorFontProvider.h"

namespace gm {
namespace {

constexpr unsigned callbackPoolBytes = 16 * 1024;
constexpr uint32_t waitingHttpRequests = 20;
constexpr uint32_t socialUserPoolBytes = 256 * 1024;
constexpr uint32_t avatarIconCount = 50;
constexpr uint32_t avatarIconSide = 50;
constexpr int modelPoolBytes = 1024 * 1024;

/// Goes through two depth states, so that the driver has the second whatever the cache believed.
void fixDeviceStates() {
    // If the cache already holds read-write, a single call for it would be dropped. Going by way
    // of read-only makes the second call a real change: read-write, read-only, read-write. If the
    // cache holds read-only, the first call is the one that may be dropped, and the second is
    // still a change.
    gfx::StateManager& states = *gfx::StateManager::instance();
    if (!states.isSwitchedOff()) {
        states.setDepthState(gfx::depthReadOnly);
        states.setDepthState(gfx::depthReadWrite);
    }
}

void startDebugDrawing() {
    constexpr int poolBytes = 512 * 1024;
    // The pool size has to be set before the component starts, as `componentInit` takes no size
    // itself. 512 * 1024 gives 524288 bytes.
    gmd::Manager::configure(poolBytes);
    gmd::Manager::componentInit();
}

void startAppStatus() {
    // The connection lives in the event of the new instance, so it ends with that instance when
    // the step is undone, and needs no disconnect of its own. The lambda captures nothing that
    // could go out of date.
    appStatus::AppStatus::createInstance()->awakeEvent.connect([](int seconds) {
        net::postToScripts(&net::LuaEventHandler::onAwake, static_cast<uint32_t>(seconds));
    });
}

void startSoundEngine() {
    constexpr unsigned warmUpMs = 1000;
    sound2::SoundEngine::init("sound2/soundchunks.raw", "sound2/sound_headers.datacompile",
                              "sound2/soundProject.datacompile", warmUpMs);
    // OpenAL's file writer would start its file anew afterwards, and its null output has nothing to rest.
    if (!platform::environment::isHeadless() && platform::environment::audioOutPath().empty()) {
        crt::ext::main::becomeBackgroundEvent.connect(sound2::SoundEngine::suspend);
        crt::ext::main::becomeForegroundEvent.connect(sound2::SoundEngine::resume);
    }
}

} // namespace

// clang-format off
void addStartupSteps(crt::ext::InitTermController& steps) {
    using namespace crt::ext;
    // As the first step, this is also the last to stop, so it outlasts all the modules below.
    steps.add("callback executor",       SingletonInit<threadutil::CallbackExecutor>(callbackPoolBytes));
    // Effects connect to these two events in their constructors and disconnect in their
    // destructors, through `instance()`. Both events must therefore start before anything that can
    // make an effect, and stop after the last effect is freed.
    steps.add("render event",            SingletonInit<RenderEvent>());
    steps.add("effect timer event",      SingletonInit<vfx::TimerEvent>());
    steps.add("datacompile",             FunctionsInit(datacompile::init, datacompile::term));
    steps.add("polygon renderer",        ComponentInit<gfx::PolyRenderer>());
    steps.add("line renderer",           ComponentInit<gfx::LineRenderer>());
    // The stop function here is the component's own, since only the start needs the extra call
    // that sets the pool.
    steps.add("debug drawing",           FunctionsInit(startDebugDrawing, gmd::Manager::componentTerm));
    steps.add("movie manager",           FunctionsInit(startMovies, stopMovies));
    steps.add("HUD renderer",            ComponentInit<rend::FastHUDRenderer>());
    steps.add("movie hit tester",        ComponentInit<swf::prick::Pricker>());
    steps.add("font library",            ComponentInit<font3::FontLibrary>());
    // A step with one function has nothing to undo when the game stops.
    steps.add("font viewport",           FunctionsInit(updateFontViewport));
    steps.add("bitmap fonts",            ComponentInit<font3::DatamngFontProvider>());
    steps.add("vector fonts",            ComponentInit<vectorfont::VectorFontProvider>());
    steps.add("UI input proxy",          SingletonInit<ui::InputProxy>());
    steps.add("data model",              SingletonInit<model::Manager>(modelPoolBytes, model::ManagerRole::WithEvents));
    // The four steps after this one work on the Lua state, so none may move above it.
    // `restartScripts` later exchanges the host, debugger, interop and reloader while the game
    // runs, so the stops of those steps then act on the newer ones.
    steps.add("Lua host",                FunctionsInit(startLuaHost, lua::system::term));
    steps.add("Lua crash report",        FunctionsInit(bugReport::initLuaCrashCallback, bugReport::termLuaCrashCallback));
    steps.add("Lua debugger",            SingletonInit<lua::debugger::Host>());
    // This calls the Lua global `main` before the interop step has run. What `main` reaches at
    // this point can't count on `InteropManager`.
    steps.add("Lua bindings",            FunctionsInit(initLuaBindings));
    steps.add("Lua interop",             SingletonInit<luax::InteropManager>());
    steps.add("device states",           FunctionsInit(fixDeviceStates));
    steps.add("social user pool",        SingletonInit<social::SocialNetworkUserPool>(socialUserPoolBytes));
    steps.add("local notifications",     SingletonInit<os::tizen::LocalNotificationManager>());
    // The emitter library starts before the effect system, so that it stops after it. The effect
    // system frees the remaining effects in its destructor, and a particle effect hands its
    // emitters back to this library while it is being freed.
    steps.add("particles",               ComponentInit<part::ext::Manager>());
    steps.add("visual effects",          SingletonInit<vfx::EffectSystem>());
    steps.add("game camera",             SingletonInit<cam::GameCamera>());
    // Assets and action points use effects, so they follow the effect system and are stopped while
    // it can still take their effects back.
    steps.add("assets",                  SingletonInit<asset::AssetManager>());
    steps.add("action points",           SingletonInit<ap::Manager>());
    steps.add("game input",              SingletonInit<input::GameInput>());
    steps.add("network",                 SingletonInit<net::Manager>());
    steps.add("game timer",              SingletonInit<gm_time::Timer>());
    // This needs a place after the interop step, the same order that `restartScripts` keeps.
    steps.add("script reloader",         SingletonInit<lua::ScriptReloader>());
    steps.add("frame meter",             SingletonInit<dbg::FpsMeter>());
    steps.add("cheat input",             SingletonInit<dbg::CheatInput>());
    steps.add("game centre",             SingletonInit<gameSocial::Social>());
    // This starts after the action points, so it is gone by the time they stop. Code that connects
    // to it or disconnects from it must check `instance()` for null, as `vfx::Particle` does.
    steps.add("effect end event",        SingletonInit<vfx::TermEvent>());
    steps.add("property storage",        SingletonInit<propertyStorage::StorageManager>());
    steps.add("HTTP send queue",         SingletonInit<net::http::AsyncSendQueue>(waitingHttpRequests));
    // The suspend and resume handlers are connected once the engine has been set up. In a headless
    // run, or when audio goes to a file, they aren't connected, and going to the background leaves
    // the engine running.
    steps.add("sound engine",            FunctionsInit(startSoundEngine, sound2::SoundEngine::term));
    steps.add("music controller",        SingletonInit<MusicController>());
    steps.add("application status",      FunctionsInit(startAppStatus, appStatus::AppStatus::destroyInstance));
    steps.add("game notifications",      SingletonInit<notify::GameNotify>());
    // The side is passed twice because the icons are square: 50 icons of 50 by 50.
    steps.add("social avatar renderer",  SingletonInit<avatar::FacebookAvatarRenderer>(avatarIconCount, avatarIconSide, avatarIconSide));
    steps.add("game avatar renderer",    SingletonInit<avatar::GameAvatarRenderer>());
    steps.add("keyboard manager",        SingletonInit<input::KeyboardManager>());
}
// clang-format on

} // namespace gm

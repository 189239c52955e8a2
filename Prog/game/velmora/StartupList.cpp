#include "game/velmora/StartupList.h"

#include "datacompile/ClassesTable.h"
#include "game/dbg/CheatInput.h"
#include "game/dbg/FpsMeter.h"
#include "game/gm/AppStatus.h"
#include "game/gm/FrameEvents.h"
#include "game/gm/GameTimer.h"
#include "game/reloader/ScriptReloader.h"
#include "game/velmora/Scripts.h"
#include "lua/debugger/Host.h"
#include "lua/system/System.h"
#include "luax/InteropManager.h"
#include "os/tizen/LocalNotificationManager.h"
#include "threadutil/CallbackExecutor.h"

namespace gm {
namespace {

constexpr unsigned callbackPoolBytes = 16 * 1024;

} // namespace

// A line that is only a comment keeps the place of a step whose module doesn't exist yet.
// clang-format off
void addStartupSteps(crt::ext::InitTermController& steps) {
    using namespace crt::ext;
    steps.add("callback executor",       SingletonInit<threadutil::CallbackExecutor>(callbackPoolBytes));
    steps.add("render event",            SingletonInit<RenderEvent>());
    steps.add("effect timer event",      SingletonInit<vfx::TimerEvent>());
    steps.add("datacompile",             FunctionsInit(datacompile::init, datacompile::term));
    // polygon renderer
    // line renderer
    // debug drawing
    // movie manager
    // HUD renderer
    // movie hit tester
    // font library
    // font viewport and pool
    // bitmap fonts
    // vector fonts
    // UI input proxy
    // data model
    steps.add("Lua host",                FunctionsInit(startLuaHost, lua::system::term));
    // Lua crash report
    steps.add("Lua debugger",            SingletonInit<lua::debugger::Host>());
    steps.add("Lua bindings",            FunctionsInit(initLuaBindings));
    steps.add("Lua interop",             SingletonInit<luax::InteropManager>());
    // device states
    // social user pool
    steps.add("local notifications",     SingletonInit<os::tizen::LocalNotificationManager>());
    // particles
    // game camera
    // assets
    // action points
    // game input
    // network
    steps.add("game timer",              SingletonInit<gm_time::Timer>());
    steps.add("script reloader",         SingletonInit<lua::ScriptReloader>());
    steps.add("frame meter",             SingletonInit<dbg::FpsMeter>());
    steps.add("cheat input",             SingletonInit<dbg::CheatInput>());
    // game centre
    steps.add("effect end event",        SingletonInit<vfx::TermEvent>());
    // property storage
    // HTTP send queue
    // sound engine
    // music controller
    steps.add("application status",      SingletonInit<appStatus::AppStatus>());
    // game notifications
    // social avatar renderer
    // game avatar renderer
    // keyboard manager
}
// clang-format on

} // namespace gm

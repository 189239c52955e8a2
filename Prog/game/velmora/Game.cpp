/*
 * Starts and stops the game's modules around the base application. Starting goes from the data
 * manager over the kernel to the controller's steps, and an early failure doesn't cut it short.
 * Stopping first lets callbacks, listeners and scripts finish, then takes the modules down. A
 * direct exit skips that teardown and ends the process.
 */
#include "game/velmora/Game.h"

#include "coll/ext/imp/ShapeImporter.h"
#include "con/game/System.h"
#include "datacompile/ClassesTable.h"
#include "datamng/DataMng.h"
#include "game/gm/FrameEvents.h"
#include "game/gm/LoadingScreen.h"
#include "game/inp/HandleKeySeq.h"
#include "game/inp/HandleKeySeqCollection.h"
#include "game/inp/Manager.h"
#include "game/velmora/MovieSetup.h"
#include "game/velmora/Scripts.h"
#include "game/velmora/StartupList.h"
#include "gfx/BuiltinShaders.h"
#include "gfx/tex/TextureItemImporter.h"
#include "gmp/Handlers.h"
#include "gprj/ConfigParams.h"
#include "ovs/Log.h"
#include "part/AnimDirectionalParamsImporter.h"
#include "part/ext/Config.h"
#include "sbf2/DatabaseFile.h"
#include "sbf2/LoaderClass.h"
#include "threadutil/CallbackExecutor.h"
#include "trace/Sentinels.h"

#include <cstdio>
#include <cstdlib>

namespace gm {
namespace {

constexpr size_t maxResourceLoaders = 160;
constexpr uint32_t dataFileTableNodes = 2000;
constexpr uint32_t dataManagerPoolBytes = 1024 * 1024;

} // namespace

bool Game::init(char const* commandLine) {
    ovs::Log::setLevel(ovs::MSG_REPORT);
    // The result is only remembered, so that the remaining parts still start.
    bool const dataManagerStarted = datamng::init("", dataFileTableNodes, dataManagerPoolBytes);
    datacompile::init();
    gfx::registerBuiltinShaders();
    // Comes before the kernel and the steps, since the configuration must be in place before fonts
    // and movies start.
    configureMoviesAndFonts();
    bool const kernelStarted = Application::init(commandLine);

    part::ext::Config::setConfiguration({.pool = mem::defaultPool()});
    addStartupSteps(_steps);
    _hasStartedAllSteps = _steps.init();
    // If only the data manager fails, this is false while `_hasStartedAllSteps` is true, and
    // `onAppInit` merely logs it and goes on.
    return dataManagerStarted && kernelStarted && _hasStartedAllSteps;
}

void Game::addGameComponents(crt::ext::InitTermController& steps) {
    steps.add("resource loaders", crt::ext::SingletonInit<sbf2::LOADER_CLASS>(maxResourceLoaders));
    steps.add("connection system", crt::ext::SingletonInit<con::game::System>());
}

void Game::addSystemClasses(crt::ext::InitTermController& steps) {
    steps.add("input manager", crt::ext::ComponentInit<inp::Manager>());
    steps.add("key sequences", crt::ext::SingletonInit<inp::HandleKeySeqCollection>());
    // The configuration must exist by now, as its instance is used without a check.
    if (gprj::CONFIG_PARAMS::instance()->IsDevMode()) {
        // The command scripts of developers may name it. It does nothing on the phone.
        steps.add("key sequence back", crt::ext::SingletonInit<inp::HandleKeySeq>("back"));
    }
    steps.add("texture importer", crt::ext::SingletonInit<gfx::tex::TextureItemImporter>());
    steps.add("shape importer", crt::ext::SingletonInit<coll::ext::imp::ShapeImporter>());
    steps.add("emitter importer", crt::ext::SingletonInit<part::AnimDirectionalParamsImporter>());
    steps.add("database file", std::make_unique<sbf2::DatabaseFile>());
}

// Also runs after a failed start, hence the null checks on the first two instances.
void Game::term() {
    if (auto* const executor = threadutil::CallbackExecutor::instance()) {
        executor->close();
    }
    if (auto* const termEvent = vfx::TermEvent::instance()) {
        termEvent->emit(0);
    }
    // Scripts get their shutdown call while the modules of `_steps` are still up.
    callScriptShutdown();
    loadingScreenEnd();

    // The steps go before the font pool, which may only be released once its users have stopped.
    // The data manager, started first, goes last.
    _steps.clear();
    releaseFontPool();
    Application::term();
    datamng::term();
}

void Game::exit(int status) {
    // All modules are still running, some on other threads, so the static objects must not be destroyed under
    // them.
    gmp::dispatchCommand("Log Flush");
    tq::transport::stop();
    // `_Exit` need not write out buffered streams, so this is done by hand.
    std::fflush(nullptr);
    // Runs no exit handlers and no static destructors, so `onProcessExit` isn't entered a second
    // time from here.
    std::_Exit(status);
}

} // namespace gm

/*
 * Starts, runs and stops the program around one set of services. `init` builds the services, then
 * the game components, the configuration, the system classes, the start-up handlers and the
 * scripts; `term` takes these down in the opposite order. In between, `updateFrame` makes one pass
 * over the frame handlers, and `run` repeats it until a quit is requested. `App` and `AppBase`
 * lead to the application while it exists.
 */
#include "gprj/Application.h"

#include "fs/System.h"
#include "fs/async/FileHandle.h"
#include "gprj/CommandScripts.h"
#include "gprj/ConfigParams.h"
#include "gprj/Language.h"
#include "gprj/Loader.h"
#include "gprj/LogChannel.h"
#include "gprj/SceneHandlers.h"
#include "gprj/Tracer.h"
#include "thread/Stopwatch.h"
#include "trace/Profile.h"

namespace gprj {
namespace {

constexpr char const* configScript = "/config.gm";
constexpr char const* autoexecScript = "/autoexec.gm";
constexpr char const* debugScript = "/debug.gm";
constexpr char const* defaultLanguageFolder = "language";

// Hands the result through, so that a step can be logged and tested in one condition.
bool require(bool succeeded, char const* failure) {
    if (!succeeded) {
        OVS_LOG_ERROR(logChannel) << failure;
    }
    return succeeded;
}

char const* optionValue(ovs::TOKEN_LIST const& commandLine, char const* option, char const* fallback) {
    char const* const value = commandLine.getTokenAfter(option);
    return value ? value : fallback;
}

struct FileSystem : gmp::HDL_NEW_FRAME {
    ~FileSystem() override { fs::System::Destroy(); }

    void OnNewFrame() override { fs::System::YieldDrives(); }

    // Initialized after the handler base, which has by then joined the new-frame collection.
    bool const exists = fs::System::Create(1);
};

} // namespace

APPLICATION_BASE* AppBase = nullptr;
APPLICATION* App = nullptr;

APPLICATION_BASE::APPLICATION_BASE() {
    AppBase = this;
}

APPLICATION_BASE::~APPLICATION_BASE() {
    AppBase = nullptr;
}

void APPLICATION_BASE::ClearIdle() {
    // Stops at 0, so a surplus call doesn't cancel a later idle request.
    if (_idleCount > 0) {
        --_idleCount;
    }
}

/// What exists from the beginning of `init` to the end of `term`, in the order in which it starts.
struct APPLICATION::Services {
    Services(ovs::TOKEN_LIST const& commandLine, std::string const& logPath)
        : tracer(logPath.c_str()),
          parameters(commandLine),
          languages(optionValue(commandLine, "-lang", defaultLanguageFolder)) {}

    // Must stay first: `FileSystem` joins a collection in its constructor, and members are
    // destroyed in reverse, so the collections outlast the handlers among them.
    gmp::HandlerCollections handlers;
    SceneHandlerCollections sceneHandlers;
    TRACER_BASE tracer;
    FileSystem fileSystem;
    cstl::ScopedSingleton<CONFIG_PARAMS> parameters;
    LANGUAGE_CLASS languages;
    CommandScripts scripts;
    MapCommand mapCommand;
};

APPLICATION::APPLICATION() {
    App = this;
}

APPLICATION::~APPLICATION() {
    // Members are destroyed after this body. Services that `term` hasn't released would find `App`
    // null, but `AppBase` still set.
    App = nullptr;
}

bool APPLICATION::init(char const* commandLine) {
    initKernel(commandLine);
    // Comes before the components are added, so that handlers they make find their collections.
    _services = std::make_unique<Services>(getCommandLine(), logFilePath());
    addGameComponents(_gameComponents);
    addSystemClasses(_systemClasses);

    bool const configured = require(_gameComponents.init(), "Failed to init game components") && _configure();
    // The program goes on after a failed configuration, and can't do without these.
    bool const hasSystemClasses = require(_systemClasses.init(), "Failed to init system classes");
    // If the configuration failed, the system classes have been set up all the same, but neither
    // start-up handlers nor scripts run and `init` answers false.
    return configured && hasSystemClasses && require(gmp::callOnInitApp(), "Failed in CallOnInitApp") &&
           _runStartupScripts();
}

bool APPLICATION::_configure() {
    // `setupFileSystem` is skipped when the file system couldn't be created.
    if (!require(_services->fileSystem.exists && setupFileSystem(), "unable to init filesystem")) {
        return false;
    }
    char const* const script = optionValue(getCommandLine(), "-ini", configScript);
    if (!require(_services->scripts.run(script), "translate config.gm failed")) {
        return false;
    }
    // Without a language the keys are shown in place of their texts, which is no reason to stop.
    require(LANGUAGE_IO::SelectLanguage(), "Startup: Cannot select language");
    return true;
}

bool APPLICATION::_runStartupScripts() {
    if (!require(_services->scripts.run(autoexecScript), "Failed to translate autoexec.gm")) {
        return false;
    }
    if (_services->parameters->IsDevMode()) {
        // The debug script is optional. The temporary handle is gone before the script runs, and
        // the script's result doesn't affect the start-up.
        if (fs::async::FileHandle(debugScript)) {
            _services->scripts.run(debugScript);
        }
        // Heeded in developer mode only, and after the scripts, so that the map loads with their
        // settings in place.
        if (char const* const map = getCommandLine().getTokenAfter("-map")) {
            MapCommand::load(map, nullptr);
        }
    }
    return true;
}

void APPLICATION::term() {
    // Components and system classes go while the handler collections still exist, so their
    // handlers can leave them in order.
    _systemClasses.clear();
    _gameComponents.clear();
    _services.reset();
    termKernel();
}

void APPLICATION::updateFrame(float elapsed) {
    tq::profile::beginFrame();
    gmp::callFrameHandlers(elapsed);
    tq::profile::endFrame();
}

void APPLICATION::run() {
    timer::Stopwatch frameClock;
    // Tested between frames only: a request made within a frame lets that frame and its end-frame
    // handlers finish.
    while (!isQuitRequested()) {
        updateFrame(frameClock.lap());
        gmp::callOnEndFrame();
    }
}

} // namespace gprj

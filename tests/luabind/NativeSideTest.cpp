/*
 * Tests the game's Lua bindings where native code has to prepare something or observe the outcome:
 * memory pools, frame callbacks, drives, streams, listeners, the application and the scene loader.
 * Scripts get native objects as globals and check them with `assert`, which makes `lua.run` return
 * false on failure. Small subclasses record calls or delay their work so that the effect becomes
 * visible. Declaration order matters: what a script may still use when its state closes is
 * declared before the host.
 */
#include "fs/FileStreamMem.h"
#include "fs/NonBlockAsyncDrive.h"
#include "fs/System.h"
#include "game/luabind/LuaBindings.h"
#include "game/ui/input/DevicesListener.h"
#include "gmp/Handlers.h"
#include "gprj/Loader.h"
#include "ovs/Application.h"
#include "str/CString.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/PoolBalance.h"

// What scripts alone cannot set up or see.
namespace {

TEST(Restart, FiftyRestartsLeaveThePoolsWhereTheyWere) {
    // Declared outside the lambda, so the collections outlive each host and can be checked for
    // leftover timers at the end.
    gmp::HandlerCollections collections;
    // Opens a state, leaves objects of several kinds behind, and closes it on return. Some are
    // held by a global, some by nothing, and one thread is still waiting, so closing the state has
    // to release them in whatever condition they are.
    auto const liveOnce = [] {
        support::LuaHost lua(registerLuaBindings);
        EXPECT_TRUE(lua.run(R"(
            kept = { StringBuffer:new(100), StringBuffer:new_local(100), gmp.HDL_TIMER(1), luax.Object({}) }
            gmp.luawrap.HDL_TIMER:new(2)
            startThread(function() Wait(100) end)
            local stream = fs.FILE_STREAM_MEM:new()
            stream:InitWrite(64)
            stream:WriteByte(1)
            local message = balance_log.Result:new():New()
            message:add_items()
            net.proto.BufferOutputZeroStream.NewBuffer(message)
        )"));
    };
    // The first run happens before counting starts, so storage that is set up once and then kept
    // is not taken for a leak.
    liveOnce();
    support::PoolBalance balance;
    for (int restart = 0; restart < 50; ++restart) {
        liveOnce();
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    EXPECT_TRUE(gmp::pHdlTimerCollection->empty());
}

TEST(Prelude, AFailingTickerOrThreadIsLoggedAndHoldsUpNobody) {
    support::LuaHost lua(registerLuaBindings);
    support::LogCapture log;
    EXPECT_TRUE(lua.run(R"(
        WaitTicker(0, function() error('in a ticker') end):start()
        local failing = startThread(function() fatalError('in a', 'thread') end)
        local last = startThread(function() reached = true Wait(100) end)
        Ticker.Timer.OnTimer(nil, 0.1)
        assert(reached and not failing:isStarted() and last:isStarted())
        initThreadManager()
        assert(not last:isStarted())
    )"));
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "test:2: in a ticker")) << log.text();
    // `fatalError` joins its arguments with a tab, as `print` does.
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "test:3: in a\tthread")) << log.text();
}

TEST(Timers, ReportOnceWhatGoesWrongInEveryFrame) {
    gmp::HandlerCollections collections;
    support::LuaHost lua(registerLuaBindings);
    support::LogCapture log;
    // Sets up five sources of trouble: a timer without `OnTimer`, two timers of one class and two
    // tickers. Their messages differ by name or index, so one failure cannot hide another.
    EXPECT_TRUE(lua.run(R"(
        nameless = gmp.HDL_TIMER(1)
        local Failing = class(gmp.HDL_TIMER)
        function Failing:construct(name) gmp.HDL_TIMER.construct(self, 1) self.name = name end
        function Failing:OnTimer() error('in timer ' .. self.name) end
        timers = { Failing('a'), Failing('b') }
        for index = 1, 2 do
            local failing = Ticker()
            function failing:OnTimer() error('in ticker ' .. index) end
            failing:start()
        end
    )"));
    // Three frames give each source three chances to fail, yet its text may appear in the log
    // once.
    for (int frame = 0; frame < 3; ++frame) {
        gmp::callFrameHandlers(0.1f);
    }
    for (char const* text : {"in ticker 1", "in ticker 2", "in timer a", "in timer b",
                             "no overload in lua for method gmp::HDL_TIMER"}) {
        EXPECT_EQ(log.count(text), 1u) << log.text();
    }
}

TEST(WideStrings, AreMeasuredComparedAndSearchedByCodeUnits) {
    support::LuaHost lua(registerLuaBindings);
    // `hello` and `hello2` are separate globals with equal text, so comparing them tests content.
    // The character in `astral` needs a surrogate pair, hence a length of 2.
    for (auto [name, text] : {std::pair{"hello", u"hello"},
                              {"hello2", u"hello"},
                              {"hell", u"hell"},
                              {"ll", u"ll"},
                              {"empty", u""},
                              {"astral", u"\U0001F600"}}) {
        lua.setGlobal(name, text);
    }
    // Byte counts include the terminator: `hello` takes (5 + 1) * 2 = 12 and nil takes 2.
    // Positions count from zero and -1 means not found. nil equals nil but not the empty text. An
    // extra empty argument turns the failed search in `ll` into a match at 0, though an empty text
    // finds nothing in itself.
    for (char const* condition :
         {"str.getLengthWLua(astral) == 2", "str.getBytesNum(hello) == 12", "str.getLengthWLua(nil) == 0",
          "str.getBytesNum(nil) == 2", "str.getLengthWLua(Rect()) == nil", "str.compareW(hello, hello2)",
          "str.compareW(nil, nil)", "not str.compareW(nil, empty)", "not str.compareW(hell, hello)",
          "str.findW(hello, ll) == 2", "str.findW(ll, hello, empty) == 0", "str.findW(empty, empty) == -1",
          "str.findW(ll, hello) == -1", "str.findW(nil, ll) == -1", "str.findW(hello, nil) == -1"}) {
        EXPECT_TRUE(lua.evaluate(condition).toBool()) << condition;
    }
}

TEST(Drives, LoadInTheBackgroundNoFurtherThanTheBufferReaches) {
    support::MountedFolder data;
    data.write("file", "0123456789");
    fs::Non_Block_Async_Drive drive;
    support::LuaHost lua(registerLuaBindings);
    lua.setGlobal("drive", static_cast<fs::DRIVE*>(&drive));
    // Both loads ask for 100 bytes, more than either buffer holds. The larger one receives the
    // whole file of 10 bytes; the smaller may report 4 at most, and `or 0` also accepts a load
    // that gives no count. The loop polls until the result is no longer "in progress", and closing
    // the loader lets it be used again. Note that `IsFileExist` returns 0 for a file that exists.
    EXPECT_TRUE(lua.run(R"(
        assert(drive:IsFileExist('/file') == 0 and select('#', drive:GetTotalDiskSpace()) == 4)
        local loader = drive:AllocNonBlock(0)
        local function load(buffer)
            local result, done = loader:LoadFileNonBlock('/file', buffer.data, 100)
            while result == fs.FS_ERROR_IN_PROGRESS do result, done = loader:IsNonBlockComplete() end
            loader:Close()
            return done
        end
        local large, small = StringBuffer:new_local(16), StringBuffer:new_local(4)
        assert(load(large) == 10 and large:asString() == '0123456789')
        assert((load(small) or 0) <= 4)
        assert(loader:SaveFileNonBlock('/file', small.data, 4) == fs.FS_ERROR_UNSUPPORTED)
    )"));
}

/// Writes at the last moment.
struct LateLoader final : fs::NON_BLOCK {
    void Close() override {}
    fs::ErrorCode LoadFileNonBlock(char const*, void* destination, uint32_t maxSize) override {
        // Remembers the target without writing to it, so this memory must stay valid until
        // completion is asked for.
        _destination = {static_cast<char*>(destination), maxSize};
        return fs::FS_ERROR_IN_PROGRESS;
    }
    fs::ErrorCode SaveFileNonBlock(char const*, void const*, uint64_t) override {
        return fs::FS_ERROR_UNSUPPORTED;
    }
    fs::ErrorCode IsNonBlockComplete(uint32_t* done) override {
        // The write happens here, across the full size given at the start. Without an earlier load
        // the span is empty, so nothing is written and the count is 0.
        std::ranges::fill(_destination, 'x');
        *done = static_cast<uint32_t>(_destination.size());
        return fs::FS_ERROR_NONE;
    }
    fs::ErrorCode CancelNonBlock() override { return fs::FS_ERROR_NONE; }

private:
    // Borrowed from the caller of LoadFileNonBlock and not freed here.
    std::span<char> _destination;
};

TEST(Drives, LoadSeveralFilesAtOnceAndNoneIntoABufferThatHasGone) {
    // Three loads are pending at the same time, so what is remembered about one must not overwrite
    // another.
    LateLoader loaders[3];
    support::LuaHost lua(registerLuaBindings);
    for (int index = 0; index < 3; ++index) {
        lua.setGlobal(("loader" + std::to_string(index)).c_str(),
                      static_cast<fs::NON_BLOCK*>(&loaders[index]));
    }
    // The third buffer is deleted while its load is pending, and `heir`, of equal size, may
    // receive the same memory. A late write to the old address would then show up as text in
    // `heir`, which must stay empty. The other two buffers must still get their four characters.
    EXPECT_TRUE(lua.run(R"(
        local loads = {}
        for index, loader in ipairs({ loader0, loader1, loader2 }) do
            loads[index] = { loader = loader, buffer = StringBuffer:new(4) }
            loader:LoadFileNonBlock('file', loads[index].buffer.data, 4)
        end
        loads[3].buffer:delete()
        local heir = StringBuffer:new_local(4)
        for _, load in ipairs(loads) do
            assert(load.loader:IsNonBlockComplete() == 0)
        end
        assert(loads[1].buffer:asString() == 'xxxx' and loads[2].buffer:asString() == 'xxxx')
        assert(heir:asString() == '')
    )"));
}

// Hands paths on unchanged, so the drives see exactly what the script wrote. The copy is bounded
// by the end of the output buffer.
struct PlainPaths final : fs::System {
    fs::ErrorCode onExpandPath(char const* path, char* out, unsigned outSize) override {
        str::copyTo(out, out + outSize, path);
        return fs::FS_ERROR_NONE;
    }
};

/// Serves the five bytes "hello" as "hello:".
struct HelloDrive final : fs::Non_Block_Async_Drive {
    int AcceptsPath(char const* path) override { return path == std::string_view("hello:"); }

    // Announces that the drive can open streams. The second output is left unwritten.
    bool GetInfo(uint32_t* flags, uint32_t*) override {
        *flags = CanOpenStreams;
        return true;
    }

    fs::FILE_STREAM* OpenFile(char const*, int, int, unsigned) override {
        // The size of 5 leaves out the literal's terminator, which is why the script sees a file
        // size of 5.
        return fs::openMemoryStream("hello", 5);
    }
};

TEST(Drives, OpenStreamsThatAreClosedByTheScriptOrWithItsState) {
    // The file system must exist before a drive can be added. The inner block closes the state and
    // removes the mounted folder before Destroy() is called.
    fs::System::Create(std::make_unique<PlainPaths>(), 0);
    fs::System::AddDrive<HelloDrive>();
    {
        support::MountedFolder data;
        data.write("file", "0123456789");
        support::LuaHost lua(registerLuaBindings);
        // `IsFileExist` returns 0 for a file and 1 for an absent one. `GetFileSize` works with a
        // dot or a colon and gives the size as its second result. Closing a stream twice is
        // allowed, and the second call reports false.
        EXPECT_TRUE(lua.run(R"(
            local System = fs.System
            assert(System.IsFileExist('/file') == 0 and System.IsFileExist('/absent') == 1 and System.FindDrive('hello:'))
            assert(select(2, System.GetFileSize('/file')) == 10 and select(2, System:GetFileSize('/file', 1)) == 10)
            local stream = System.OpenFile('hello:', fs.OPEN_FILE_READ, 0, fs.OPEN_FILE_OPENEXIST)
            assert(stream:GetFileSize() == 5 and stream:Close() and not stream:Close())
        )"));
        // No script variable keeps this stream, and the weak pointer watches it without holding it
        // open.
        cstl::WeakPtr const abandoned =
            luax::toNative<fs::FILE_STREAM>(lua.evaluate("fs.System.OpenFile('hello:', 1, 0, 2)"));
        // Collection alone must not close a stream that the script forgot; stopping the state
        // must.
        EXPECT_TRUE(lua.run("collectgarbage() collectgarbage()") && abandoned);
        lua.stop();
        EXPECT_FALSE(abandoned);
    }
    fs::System::Destroy();
}

TEST(DevicesListeners, HearOfADeviceUnderEitherOfTheirNames) {
    support::LuaHost lua(registerLuaBindings);
    for (std::string const scope : {"ui", "ui.input"}) {
        // `heard` is reset in each round, so the second scope cannot pass on the first one's
        // result. `listener` is a global, so the instance stays alive until the native call below.
        EXPECT_TRUE(lua.run("local Listener = class(" + scope + R"(.DevicesListener)
            function Listener:onRealDeviceChange(device, isConnected) heard = device == 3 and isConnected end
            heard, listener = false, Listener()
        )"));
        luax::toNative<ui::input::DevicesListener>(lua.evaluate("listener.this"))
            ->onRealDeviceChange(3, true);
        EXPECT_TRUE(lua.evaluate("heard").toBool()) << scope;
    }
}

// Writes each call down as one string, with "-" in place of a null message. `file` and `condition`
// are joined without a check and so must not be null; the test's nil values arrive as empty text,
// giving "4-".
struct RecordingApplication final : ovs::APPLICATION {
    bool reportAssertion(char const* file, int line, char const* condition, char const* message) override {
        calls.push_back(file + std::to_string(line) + condition + (message ? message : "-"));
        // The answer depends on the message, so the script can check that both results come back
        // to it.
        return message != nullptr;
    }
    void printFatalError(char const* text) override { calls.push_back(text); }
    void exit(int status) override { calls.push_back(std::to_string(status)); }

    std::vector<std::string> calls;
};

TEST(Application, PassesOnWhatScriptsAskEvenBeforeTheKernelHasStarted) {
    // Constructing the application is enough for `ovs.App` to reach it, since nothing else here
    // passes it on.
    RecordingApplication application;
    support::LuaHost lua(registerLuaBindings);
    // The number 9 is not handed to reportAssertion, so it is absent from the recorded text. The
    // exit status 2.9 is cut to 2.
    EXPECT_TRUE(lua.run(R"(
        local app = ovs.App
        assert(app:getCommandLine() == nil and app:GetAppFolder() == '.')
        assert(app:RaiseDecision(9, 'file', 3, 'condition', 'message') and not app:RaiseDecision(9, nil, 4, nil, nil))
        app:ShowFailMessage('failed')
        app:Exit(2.9)
    )"));
    EXPECT_EQ(application.calls, (std::vector<std::string>{"file3conditionmessage", "4-", "failed", "2"}));
}

struct RecordingLoader final : gprj::LOADER {
    bool LoadScene(char const* name, char const* parameters) override {
        // Stored in the inherited field that `GetFullName` returns, so loading 'a' with 'b' reads
        // back as 'a?b'.
        _fullName = std::string(name) + "?" + parameters;
        return true;
    }
    bool ForceUnloader() override { return true; }
    void OnTimer(float) override {}
};

TEST(SceneLoader, IsReachedThroughTheVariableWhileItLives) {
    support::LuaHost lua(registerLuaBindings);
    {
        // Lives in an inner block so that it is destroyed while the state and its globals remain.
        RecordingLoader loader;
        lua.setGlobal("loader", static_cast<gprj::LOADER*>(&loader));
        EXPECT_TRUE(lua.run(R"(
            gprj.pLoaderAddress = loader
            assert(gprj.pLoaderAddress:LoadScene('a', 'b') and loader:GetFullName() == 'a?b' and not loader:GetSBFLoader())
        )"));
        // The script's assignment must have changed the native variable itself.
        EXPECT_EQ(gprj::pLoaderAddress, &loader);
    }
    // The native variable now reads as nil. The script's own reference still accepts calls, but
    // gives false where the living loader returned true.
    EXPECT_TRUE(lua.run("assert(gprj.pLoaderAddress == nil and loader:ForceUnloader() == false)"));
}

} // namespace

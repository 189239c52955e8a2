/*
 * Runs a whole application over a temporary folder: start-up and shutdown, command scripts,
 * settings, logging, language tables, map loading and the main loop. A test writes scripts or
 * tables into the folder, calls init() with a command line, and then reads the history, the
 * captured log or the state left behind. The fixture supplies default scripts and an English
 * table, which tests may overwrite before init(). Its destructor stops the application, so a test
 * need not do so itself.
 */
#include "gprj/Application.h"

#include "fs/NonBlockAsyncDrive.h"
#include "fs/System.h"
#include "fs/async/Manager.h"
#include "fs/async/posix/DriverPosixPath.h"
#include "gprj/ConfigParams.h"
#include "gprj/Language.h"
#include "gprj/Loader.h"
#include "lang/StringTranslator.h"
#include "ovs/Settings.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/log/OutputCapture.h"
#include "tests/support/temp_folder/TempFolder.h"
#include "tools/builder/language/LanguageTable.h"

#include <gmock/gmock.h>

using gprj::LANGUAGE_IO;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

/// A kernel over a temporary folder. The command `Note <word>` and the steps of its start-up leave a history.
class TestApplication : public gprj::APPLICATION {
public:
    support::TempFolder data;
    std::string history;
    // When false, setupFileSystem() reports failure and mounts nothing.
    bool hasFileSystem = true;

private:
    struct Witness : gmp::HDL_CMD_MANAGER, gmp::HDL_APP_INIT {
        // Keeps a reference to the application's string and writes to it even on destruction, so
        // the witness has to be gone before `history` is.
        explicit Witness(std::string* history) : history(*history) {}
        ~Witness() override { this->history += "-components"; }

        gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override {
            // The string_view makes this compare characters; two plain pointers would be compared
            // by address.
            if (commandWord != std::string_view("Note")) {
                return gmp::CMD_NOT_MINE;
            }
            history += std::string(tokens.getToken(1)) + " ";
            return gmp::CMD_DONE;
        }

        bool OnInitApp() override {
            history += "init ";
            return true;
        }

        std::string& history;
    };

    bool setupFileSystem() override {
        fs::async::DriverPtr driver;
        fs::async::posix::createDriverPosixPath(driver, 4, data.path().c_str());
        // The flag is tested first, so the simulated failure never reaches the mount.
        return hasFileSystem && fs::async::Manager::instance()->mount(driver, "/");
    }

    void addGameComponents(crt::ext::InitTermController& steps) override {
        steps.add("witness", crt::ext::SingletonInit<Witness>(&history));
    }

    void addSystemClasses(crt::ext::InitTermController& steps) override {
        auto const start = [this] {
            history += "system ";
            return true;
        };
        // The step records both its start and its stop, which shows where shutdown reaches it
        // relative to the components.
        steps.add("system", crt::ext::makeStep(start, [this] { history += "-system"; }));
    }

    std::string logFilePath() const override { return data.path("game.log"); }
};

class Kernel : public testing::Test {
protected:
    Kernel() {
        app.data.write("config.gm", "Note config");
        app.data.write("autoexec.gm", "Note autoexec");
        writeTable("language/English/common.tbl", "greeting", "Hello");
    }

    // Stopping here, while `app` is still whole, lets the steps write to its history. Tests that
    // have already called term() come here too, so a second call must do no harm.
    ~Kernel() override { app.term(); }

    void writeTable(char const* path, char const* key, char const* text) {
        builder::LanguageTable table("");
        table.add(key, text);
        app.data.write(path, table.build());
    }

    static std::string narrow(utils::Utf16 const* text) {
        char result[64];
        return utils::utf16Toutf8(text, result, sizeof result) ? result : "<none>";
    }

    static std::string textOf(char const* key) { return narrow(LANGUAGE_IO::findString(key)); }

    // Declared before `app` and so destroyed after it.
    support::LogCapture log{ovs::MSG_REPORT};
    support::OutputCapture output;
    TestApplication app;
};

} // namespace

TEST_F(Kernel, StartsInOrderAndStopsInReverse) {
    app.data.write("debug.gm", "Note debug");
    app.data.write("other.gm", "Note other");
    // The script named by -ini takes the place of config.gm, and debug.gm runs last, in developer
    // mode. The configuration runs before the system classes start, autoexec.gm after the
    // components are initialised.
    std::pair<char const*, char const*> const cases[] = {
        {"game", "config system init autoexec "},
        {"game -DEV", "config system init autoexec debug "},
        {"game -ini /other.gm", "other system init autoexec "},
    };
    // One application goes through all the cases, so term() must leave it fit for another init().
    for (auto const& [commandLine, history] : cases) {
        app.history.clear();
        EXPECT_TRUE(app.init(commandLine));
        app.term();
        EXPECT_EQ(app.history, std::string(history) + "-system-components");
    }
    EXPECT_EQ(log.text(), "");
    EXPECT_EQ(gmp::pHdlTimerCollection, nullptr);
    EXPECT_FALSE(ovss::Component::isActive());
}

TEST_F(Kernel, AFailureSkipsTheScriptsButLeavesWhatFramesNeed) {
    // Without a file system no script can be read; in the second case the -ini script is missing,
    // yet the message still speaks of config.gm. Either way the system step runs, but neither
    // "init" nor autoexec.gm follows.
    std::tuple<bool, char const*, char const*> const cases[] = {
        {false, "game", "unable to init filesystem"},
        {true, "game -ini /missing.gm", "translate config.gm failed"},
    };
    for (auto const& [hasFileSystem, commandLine, message] : cases) {
        app.history.clear();
        app.hasFileSystem = hasFileSystem;
        EXPECT_FALSE(app.init(commandLine));
        EXPECT_EQ(app.history, "system ");
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << log.text();
        // Frame handlers can still be called after a failed start, since their collection stays
        // until term().
        EXPECT_NE(gmp::pHdlTimerCollection, nullptr);
        app.term();
    }
}

TEST_F(Kernel, ScriptsGoOnAfterBadLinesAndIncludeOthers) {
    app.data.write("config.gm",
                   "\xEF\xBB\xBF# Note comment\r\n\r\n  Bogus secret\r\nInclude /inner.gm\r\nNote last");
    app.data.write("inner.gm", "Note inner\nInclude /config.gm\n");
    EXPECT_TRUE(app.init("game"));
    EXPECT_THAT(app.history, testing::StartsWith("inner last system"));
    EXPECT_THAT(log.texts(), ElementsAre("/config.gm(3): unknown command: Bogus",
                                         "command script includes itself: /config.gm",
                                         "/inner.gm(2): command failed: Include"));
}

TEST_F(Kernel, ScriptsThatIncludeEndlesslyManyAreCutShort) {
    app.data.write("config.gm", "Include /0.gm\nNote config");
    // Each script includes the next twice, so 30.gm would run 2^30 times, over a billion, although
    // no script includes itself. A limit on the total has to stop this, and config.gm then goes on
    // to its own Note.
    for (int i = 0; i < 30; ++i) {
        std::string const next = "Include /" + std::to_string(i + 1) + ".gm\n";
        app.data.write(std::to_string(i) + ".gm", next + next);
    }
    app.data.write("30.gm", "");
    EXPECT_TRUE(app.init("game"));
    EXPECT_THAT(app.history, testing::StartsWith("config system"));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "too many command scripts")) << log.text();
}

TEST_F(Kernel, SetWritesSettingsOfTheirType) {
    // "Set scale 2" has no decimal point but must remain a float because the setting is one
    // already. "many" is no integer and "lonely" has no value: these are the two failures, and
    // count stays 3.
    app.data.write("config.gm",
                   "Set count 3\nset scale 0.5\nSet code \"007\"\nSet scale 2\nSet count many\nSet lonely");
    app.init("game");
    int count = 0;
    float scale = 0;
    char code[8] = "";
    ovssReadInt(nullptr, "count", &count);
    ovssReadFloat(nullptr, "scale", &scale);
    ovssReadString(nullptr, "code", code, sizeof code);
    EXPECT_EQ(count, 3);
    EXPECT_EQ(scale, 2.0f);
    EXPECT_STREQ(code, "007");
    EXPECT_EQ(log.count("command failed: Set"), 2u) << log.text();
}

TEST_F(Kernel, AliasesListTheirFoldersByKind) {
    // Alias names ignore case. The folder given with kind 1 is left out of the default list, so
    // "/b c" has index 1 there, and is found as index 0 of its own kind together with its extra
    // number 7.
    app.data.write("config.gm",
                   "SetEx Maps /a\nSetEx maps /hidden 1 7\nSetEx Sounds /s\nSetEx MAPS \"/b c\"");
    app.init("game");
    gprj::CONFIG_PARAMS const& parameters = *gprj::CONFIG_PARAMS::instance();
    int extra = 0;
    EXPECT_STREQ(parameters.EnumFolder("maps", 1), "/b c");
    EXPECT_EQ(parameters.EnumFolder("maps", 2), nullptr);
    EXPECT_STREQ(parameters.EnumFolder("maps", 0, 1, &extra), "/hidden");
    EXPECT_EQ(extra, 7);
}

TEST_F(Kernel, LogCommandsSteerTheThresholdAndTheFile) {
    app.init("game");
    EXPECT_EQ(gmp::dispatchCommand("DebugLevel Loud"), gmp::CMD_FAILED);
    gmp::dispatchCommand("DebugLevel Error");
    // An included channel has its own level: a debug line of sound2 passes while a warning of gm
    // is held back by the Error threshold.
    gmp::dispatchCommand("Log Include sound2 Debug");
    OVS_LOG_DEBUG("sound2") << "included";
    OVS_LOG_WARNING("gm") << "filtered";
    // At once, since a program that hangs or is killed leaves nothing but its log.
    EXPECT_THAT(app.data.read("game.log"), testing::EndsWith("Debug\tsound2\tNone:0\tincluded\r\n"));
    EXPECT_EQ(gmp::dispatchCommand("Log Flush"), gmp::CMD_DONE);

    gmp::dispatchCommand("Stop");
    // Even a fatal message, which the threshold would let through, is dropped once logging has
    // stopped.
    OVS_LOG_FATAL("gm") << "too late";
    EXPECT_THAT(app.data.read("game.log"),
                testing::EndsWith("Log Stop command received. Log file closed\r\n"));
    EXPECT_THAT(output.text(), Not(testing::AnyOf(HasSubstr("filtered"), HasSubstr("too late"))));
}

TEST_F(Kernel, SelectsLanguagesAndSearchesTheirTables) {
    writeTable("texts/German/common.tbl", "greeting", "Grüß dich");
    writeTable("texts/German/shop.tbl", "buy", "Kaufen");
    // The folder "texts" has no English table, so the default choice fails. Start-up succeeds all
    // the same, with the language "Unknown".
    EXPECT_TRUE(app.init("game -lang texts"));
    EXPECT_TRUE(log.contains("Startup: Cannot select language"));
    EXPECT_STREQ(LANGUAGE_IO::getSelectedLangName(), "Unknown");

    EXPECT_EQ(gmp::dispatchCommand("SetLanguage German"), gmp::CMD_DONE);
    EXPECT_EQ(gmp::dispatchCommand("SetLanguage Klingon"), gmp::CMD_FAILED);
    // The failed switch to Klingon must not lose German, which is still the language selected
    // here.
    EXPECT_TRUE(LANGUAGE_IO::SelectLanguage());
    EXPECT_STREQ(LANGUAGE_IO::getSelectedLangName(), "German");

    ovs::LANG_TABLE const* shop = LANGUAGE_IO::LoadTbl("shop.tbl");
    // The two texts come from different tables and make 9 + 6 = 15 UTF-16 units, one less than the
    // 16 given.
    cstl::StringTranslator translator(16, mem::defaultPool());
    translator.appendLoc("greeting");
    translator.appendLoc("buy");
    EXPECT_EQ(narrow(translator.getText()), "Grüß dichKaufen");

    EXPECT_TRUE(LANGUAGE_IO::UnloadTbl(shop));
    // The default table cannot be unloaded by a caller.
    EXPECT_FALSE(LANGUAGE_IO::UnloadTbl(LANGUAGE_IO::getDefaultTable()));
    EXPECT_EQ(textOf("buy"), "<none>");
}

TEST_F(Kernel, ATableLoadedAgainReplacesItsNamesake) {
    for (auto const& [language, text] : {std::pair("English", "Buy"), {"German", "Kaufen"}}) {
        std::string const folder = std::string("language/") + language;
        writeTable((folder + "/common.tbl").c_str(), "greeting", "");
        writeTable((folder + "/shop.tbl").c_str(), "buy", text);
        writeTable((folder + "/offers.tbl").c_str(), "buy", "Offer");
    }
    app.init("game");
    LANGUAGE_IO::LoadTbl("shop.tbl");
    LANGUAGE_IO::LoadTbl("offers.tbl");
    // Both tables hold "buy", and the one loaded first wins.
    EXPECT_EQ(textOf("buy"), "Buy");
    gmp::dispatchCommand("SetLanguage German");
    // The German table takes over the place of the English shop.tbl, ahead of offers.tbl. Had the
    // old one stayed, "Buy" would turn up again after the unload below instead of "Offer", which
    // is the same in both languages.
    ovs::LANG_TABLE const* const shop = LANGUAGE_IO::LoadTbl("shop.tbl");
    EXPECT_EQ(textOf("buy"), "Kaufen");
    EXPECT_TRUE(LANGUAGE_IO::UnloadTbl(shop));
    EXPECT_EQ(textOf("buy"), "Offer");
}

TEST_F(Kernel, TextHelpersFallBackAndStayInTheirBuffers) {
    using namespace gprj::helpers;
    app.init("game");
    utils::Utf16 buffer[4];
    // "Hello" is longer than the buffer and still comes back whole, so a text that is found is not
    // copied. The buffer serves for the fallback, the key itself, cut to three units and a
    // terminator.
    EXPECT_EQ(narrow(getLocalizedStringIfExists("greeting", buffer, 4)), "Hello");
    EXPECT_EQ(narrow(getLocalizedStringIfExists("unknown", buffer, 4)), "unk");
    // This size is in bytes, unlike the count of units above. The cut falls between characters,
    // and the two-byte "ö" becomes one unit.
    EXPECT_EQ(narrow(convertCharToWChar("größer", buffer, sizeof buffer)), "grö");
    EXPECT_THAT(log.texts(), ElementsAre("Error: unable to find str in texts: 'unknown'.",
                                         "Buffer size is not enough to convert 'größer'."));
    // The byte 0xFF cannot occur in UTF-8, so the result is null rather than a shortened text.
    EXPECT_EQ(convertCharToWChar("a\xFF", buffer, sizeof buffer), nullptr);
}

TEST_F(Kernel, MapsGoToTheSceneLoaderWhileThereIsOne) {
    struct Loader : gprj::LOADER {
        bool LoadScene(char const* name, char const*) override {
            _fullName = name;
            return true;
        }
        bool ForceUnloader() override { return true; }
        void OnTimer(float) override {}
    };
    {
        Loader loader;
        gprj::pLoaderAddress = &loader;
        app.init("game -dev -map arena");
        EXPECT_STREQ(loader.GetFullName(), "arena");
        gmp::dispatchCommand("Map tower");
        EXPECT_STREQ(loader.GetFullName(), "tower");
    }
    // The loader is destroyed by now, and the test does not reset pLoaderAddress itself. The
    // command must fail rather than use the old address.
    EXPECT_EQ(gmp::dispatchCommand("Map tower"), gmp::CMD_FAILED);
}

TEST_F(Kernel, ItsOwnLoopRunsUntilShutdownAndYieldsToTheDrives) {
    struct Drive : fs::Non_Block_Async_Drive {
        void Yield() override { ++turns; }
        int turns = 0;
    };
    struct ThreeFrames : gmp::HDL_END_FRAME {
        void OnEndFrame() override {
            // The request comes in the middle of a frame. That frame is still completed, so the
            // drive too gets three turns, one for each frame.
            if (++count == 3) {
                gprj::AppBase->setShutdown();
            }
        }
        int count = 0;
    };
    app.init("game");
    Drive const* const drive = fs::System::AddDrive<Drive>();
    ASSERT_TRUE(drive);
    ThreeFrames frames;
    app.run();
    EXPECT_EQ(frames.count, 3);
    EXPECT_EQ(drive->turns, 3);
}

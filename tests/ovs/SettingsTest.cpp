/*
 * Creates settings, gives them defaults, writes and reads them, and checks which value survives.
 * The fixture keeps the store in use during a test and captures the log, since access errors show
 * up there. Its two helpers turn a failed read into a value that can be compared.
 */
#include "ovs/Settings.h"

#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

namespace {

class Settings : public testing::Test {
protected:
    static int readInt(char const* name) {
        int value = 0;
        // A stored -1 would look like a failure, so the tests avoid that value.
        return ovssReadInt(nullptr, name, &value) ? value : -1;
    }

    static std::string readString(char const* name, int size = 64) {
        char buffer[64];
        return ovssReadString(nullptr, name, buffer, size) ? buffer : "<failed>";
    }

    // Declared before the log, so the store starts before capturing begins and is released after
    // it ends.
    crt::ComponentUse<ovss::Component> store;
    support::LogCapture log;
};

} // namespace

TEST_F(Settings, DefaultsHoldUntilTheFirstWrite) {
    ovssOPTION* option = ovssCreateKeyInt(nullptr, "ui.default");
    ovssSetDefault(option, 1);
    ovssSetDefault(option, 2);
    EXPECT_EQ(readInt("UI.Default"), 2);
    ovssWriteInt(nullptr, "ui.default", 5);
    // Creating the key again returns the existing one, and after the write of 5 the default of 7
    // no longer counts.
    ovssSetDefault(ovssCreateKeyInt(nullptr, "ui.default"), 7);
    EXPECT_EQ(readInt("ui.default"), 5);

    ovssSetDefault(ovssCreateKeyString(nullptr, "language"), "English");
    // A size of 4 leaves room for three characters and the terminator.
    EXPECT_EQ(readString("language", 4), "Eng");

    float scale = 0;
    ovssSetDefault(ovssCreateKeyFloat(nullptr, "scale"), 0.25);
    EXPECT_TRUE(ovssReadFloat(nullptr, "scale", &scale));
    EXPECT_EQ(scale, 0.25f);

    // The newest key comes first, so "ui.default", the oldest of three, is at index 2.
    EXPECT_STREQ(ovssGetKey(nullptr, 0)->name, "scale");
    EXPECT_EQ(ovssGetKey(nullptr, 2), option);
    EXPECT_EQ(ovssGetKey(nullptr, 3), nullptr);
    EXPECT_EQ(log.text(), "");
}

TEST_F(Settings, RawBytesTakeOnlyDefaultsOfTheirSize) {
    std::pair<ovssType, std::string> const cases[] = {
        {OVSS_TYPE_BUFFER, "ab"}, {OVSS_TYPE_BYTES6, "6bytes"}, {OVSS_TYPE_BYTES12, "twelve bytes"}};
    for (auto const& [type, expected] : cases) {
        ovssOPTION* const option = _ovssFindOption(expected.c_str(), true);
        option->type = type;
        // Values of 12, 6 and 2 bytes are offered in turn. The fixed types keep the one of their
        // own size, though the call succeeds for the others too; the buffer takes any size and
        // ends with the last, "ab".
        for (std::string_view const value : {"twelve bytes", "6bytes", "ab"}) {
            EXPECT_TRUE(ovssSetDefault(option, value.size(), value.data()));
        }
        EXPECT_EQ(std::string(option->bytes.begin(), option->bytes.end()), expected);
    }
}

TEST_F(Settings, AreFoundWithoutASearchThroughThemAll) {
    // Walking a list for each new key would take about five billion steps here (100,000 squared,
    // halved), so the test would visibly drag.
    constexpr int count = 100'000;
    for (int index = 0; index < count; ++index) {
        ovssSetDefault(ovssCreateKeyInt(nullptr, ("setting" + std::to_string(index)).c_str()), index);
    }
    EXPECT_EQ(readInt("SETTING99999"), 99'999);
    EXPECT_EQ(ovssGetKey(nullptr, count), nullptr);
}

TEST_F(Settings, ReportsAccessOfTheWrongTypeOrSection) {
    ovssSetDefault(ovssCreateKeyString(nullptr, "text"), "kept");
    // An absent key fails without a report, as does the null buffer below. The three reports come
    // from the read as an int, the write as a float and the write to the other section; writes are
    // reported with the same "Read" text.
    EXPECT_EQ(readInt("absent"), -1);
    EXPECT_EQ(readInt("text"), -1);
    ovssWriteFloat(nullptr, "text", 1);
    ovssWriteString("other", "text", "lost");
    EXPECT_EQ(readString("text"), "kept");
    EXPECT_FALSE(ovssReadString(nullptr, "text", nullptr, 0));
    EXPECT_THAT(log.texts(), testing::ElementsAre("ovssRead***() error in access to (NULL, text)",
                                                  "ovssRead***() error in access to (NULL, text)",
                                                  "ovssRead***() error in access to (other, text)"));
}

TEST_F(Settings, AChangeOfTypeClearsTheValue) {
    ovssSetDefault(ovssCreateKeyInt(nullptr, "key"), 12345);
    // The bytes of 12345 must not show up as text, nor those of "text" as a number below.
    ovssCreateKeyString(nullptr, "key");
    EXPECT_EQ(readString("key"), "");
    ovssWriteString(nullptr, "key", "text");
    ovssCreateKeyInt(nullptr, "key");
    EXPECT_EQ(readInt("key"), 0);
}

TEST_F(Settings, FindsLongNamesAgain) {
    // If the name were shortened when stored but not when searched for, the write and the read
    // would miss the key.
    std::string const name(40, 'n');
    ovssCreateKeyInt(nullptr, name.c_str());
    ovssWriteInt(nullptr, name.c_str(), 3);
    EXPECT_EQ(readInt(name.c_str()), 3);
}

TEST_F(Settings, CallbacksSeeWritesAndMayAnswerReads) {
    // Static because a lambda used as a plain function pointer cannot capture.
    static intptr_t written = 0;
    ovssCreateKeyInt(nullptr, "key")->callback = [](ovssOPTION*, int event, void* value) {
        if (event == OVSS_VALUE_CHANGED) {
            // On a change the pointer itself carries the new int; on a read it points to the int
            // to fill in, so 99 hides the stored 8.
            written = reinterpret_cast<intptr_t>(value);
        } else {
            *static_cast<int*>(value) = 99;
        }
        return 1;
    };
    ovssWriteInt(nullptr, "key", 8);
    EXPECT_EQ(written, 8);
    EXPECT_EQ(readInt("key"), 99);
}

/*
 * Writes small style files, loads them as a theme and checks what the lookups return, including
 * for odd syntax, missing keys and files that can't be written. The theme is static state shared
 * by all tests, so the fixture unloads it before each new style and at the end.
 */
#include "apps/compass/Theme.h"
#include "tests/support/installation/Installation.h"

#include <filesystem>
#include <unistd.h>

using namespace compass;

namespace {

struct Themes : support::Installation {
    // Runs before the base class's destructor, so the theme is gone before the installation is.
    ~Themes() override { Theme::UnloadTheme(); }

    void load(std::string const& style) {
        Theme::UnloadTheme();
        root.write("data/Themes/T/T.css", style);
        Theme::LoadTheme("T");
    }

    static std::string text(char const* key) { return Theme::GetThemeStringValue(key).ToUtf8(); }
};

} // namespace

TEST_F(Themes, StyleFilesKeepTheirOddRules) {
    struct Case {
        char const* style;
        char const* key;
        char const* value;
    };
    // A key joins the block's name and the entry's name with a dot. A closing brace doesn't end a
    // block, a name without a space before its brace loses its last letter, and a name without
    // stars also matches as part of a longer key. In the last two cases "*.Text" has 6 characters;
    // "1.Text" is no longer than that and loses, while "n1.Text" has 7 and wins.
    Case const cases[] = {
        {"Needle {\r\n Left : 10\r\n Left: 12 \r\n}", "Needle.Left", "12"},
        {"Compass{\nLeft: 5;", "Compas.Left", "5;"},
        {"A {\n}\nUrl: a:b", "A.Url", "a:b"},
        {"Left: 1", ".Left", "1"},
        {"A {\n{\nLeft: 2", ".Left", "2"},
        {"A {\n// Left: 1\n: 2\nLeft", "A.Left", ""},
        {"* {\nText: any", "Button2.Text", "any"},
        {"* {\nText: any\nButton2 {\nText: own", "Button2.Text", "own"},
        {"Button {\n*: open", "Button.Left", "open"},
        {"* {\nImage*: inner", "Compass.ImageEN", "inner"},
        {"*Image {\n*: inner", "Image.Left", ""},
        {"ton1 {\nTe: plain", "Button1.Text", "plain"},
        // A later pattern wins only if, without its stars, it is longer than the earlier one with them.
        {"* {\nText: first\n*1 {\nText: second", "Button1.Text", "first"},
        {"* {\nText: first\n*n1 {\nText: second", "Button1.Text", "second"},
    };
    for (auto const& [style, key, value] : cases) {
        load(style);
        EXPECT_EQ(text(key), value) << style;
    }
}

TEST_F(Themes, ColoursCountMissingOrBadPairsAsZero) {
    // The first character is skipped whatever it is. Six digits give an opaque colour, but a
    // seventh begins the alpha pair and leaves it incomplete, so alpha becomes 0.
    std::pair<std::string, Color> const cases[] = {
        {"#FF000080", {255, 0, 0, 128}}, {"x00ff00", {0, 255, 0}},
        {"#12345", {0x12, 0x34, 0}},     {"", {0, 0, 0}},
        {"#-1zz10", {0, 0, 16}},         {"#1020304", {16, 32, 48, 0}},
    };
    for (auto const& [value, color] : cases) {
        load("A {\nColor: " + value);
        EXPECT_EQ(Theme::GetThemeColor("A.Color"), color) << value;
    }
}

TEST_F(Themes, AValueIsSetUnlessItIsMissingOrTheDefault) {
    load("A {\nLeft: 0\nTop: default");
    // A value of 0 is still a value, so this can't be tested by reading the number.
    EXPECT_TRUE(Theme::IsThemeValueSet("A.Left"));
    EXPECT_FALSE(Theme::IsThemeValueSet("A.Top"));
    EXPECT_FALSE(Theme::IsThemeValueSet("A.Width"));
}

TEST_F(Themes, MissingKeysGiveDefaultsWithOrWithoutATheme) {
    for (bool const isLoaded : {false, true}) {
        if (isLoaded) {
            Theme::LoadTheme("Missing");
        }
        EXPECT_EQ(text("A.Text"), "");
        EXPECT_TRUE(Theme::GetThemePathValue("A.Image").EndsWith("/Themes/Metall/"));
        EXPECT_EQ(Theme::GetThemeBitmapN("A.Icon"), nullptr);
        EXPECT_EQ(Theme::GetThemeIntValue("A.Left"), 0);
        EXPECT_EQ(Theme::GetThemeColor("A.Color"), Colors::White);
    }
    // Capturing starts after the loop has asked for both keys, so any output now would be a
    // repeated message.
    testing::internal::CaptureStderr();
    text("A.Text");
    Theme::GetThemeIntValue("A.Left");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << "a missing value is logged once";
}

TEST_F(Themes, AReadOnlyThemeLoads) {
    using std::filesystem::perms;
    std::filesystem::permissions(root.write("data/Themes/T/T.css", "A {\nLeft: 7"), perms(0444));
    // Others may enter these folders and read them, but only the owner may write.
    for (char const* folder : {"", "data", "data/Themes", "data/Themes/T"}) {
        std::filesystem::permissions(root.path(folder), perms(0755));
    }
    // Root may write anything.
    constexpr uid_t nobody = 65534;
    // Only the effective user changes, so root can be taken back afterwards. The flag stays false
    // for an ordinary user, for whom the file's mode alone forbids writing.
    bool const wasRoot = geteuid() == 0 && seteuid(nobody) == 0;
    Theme::LoadTheme("T");
    // Comes before the check of the value, so that the rest of the test and the clean-up have
    // their rights back.
    ASSERT_TRUE(!wasRoot || seteuid(0) == 0);
    EXPECT_EQ(Theme::GetThemeIntValue("A.Left"), 7);
}

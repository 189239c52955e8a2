#include "cstl/ByteReader.h"
#include "fs/FileTextReaderC.h"
#include "fs/System.h"
#include "tests/fs/MessageSink.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <gmock/gmock.h>

namespace {

using Reader = fs::FILE_TEXT_READER_C;

std::string repeated(std::string const& text, int count) {
    std::string result;
    while (count-- > 0) {
        result += text;
    }
    return result;
}

/// The delivered lines, joined by '|'.
std::string preprocess(std::string const& text, MessageSink& sink, char const* name = "f",
                       fs::IncludeListener* listener = nullptr) {
    fs::Closing<Reader> const reader(Reader::OpenMemory(name, text.c_str(), text.size(), &sink));
    reader->SetIncludeListener(listener);
    std::string lines;
    // Lines that come to nothing are not delivered, and an error ends the loop, so the text behind
    // it is missing from the result. Warnings let the reading go on.
    while (reader->ReadLine(true)) {
        lines += (lines.empty() ? "" : "|") + std::string(reader->GetCursor());
    }
    return lines;
}

class Preprocessor : public testing::Test {
protected:
    // A message is written as its level, the file with the line, and the text. Level 2 is an
    // error, 3 a warning and 5 a plain message.
    struct Case {
        std::string text;
        std::string lines;
        std::string messages = "";
    };

    void expectAll(std::vector<Case> const& cases) {
        for (Case const& test : cases) {
            MessageSink sink;
            EXPECT_EQ(preprocess(test.text, sink), test.lines) << test.text.substr(0, 200);
            EXPECT_EQ(sink.text, test.messages) << test.text.substr(0, 200);
        }
    }

    // Has to stand before `files`, whose initialiser adds a drive to the file system; members are
    // built in the order of their declaration.
    support::ExpandingFileSystem fileSystem;
    std::map<std::string, std::string>& files = fs::System::AddDrive<support::MemoryDrive>()->files;
};

TEST_F(Preprocessor, AgreesWithTheCPreprocessor) {
    std::string const header =
        "#ifndef GUARD\n#define GUARD\n#define WIDTH 640\nin_header __LINE__\n#endif\n";
    // (2 + 3) * 4 - 20 is 0, so the #else part is taken, and the nested #else inside the skipped
    // part must not end it. WIDTH is gone by the last lines, and as HALF is expanded where it is
    // used, it leaves WIDTH / 2 there. The call of AREA finds its bracket on the next line.
    std::string const text = R"(#include "header.h"
#include "header.h"
#define AREA(w, h) ((w) * (h)) // a comment
#define HALF WIDTH / 2
#define NAME(x) #x
#define JOIN(a, b) a ## b
#define TENTH(a, b, c, d, e, f, g, h, i, j) j ## _ ## i
#define NOTHING() none
#define LONG first \
    second
size = AREA(HALF, AREA(1, (2, 3))) // WIDTH
text = "WIDTH // \" kept" 'W' NAME(hello) JOIN(WID, TH) WIDTH_2 NOTHING()
AREA(",", ')') TENTH(1, 2, 3, 4, 5, 6, 7, 8, nine, ten) LONG
#if (2 + 3) * 4 - 20
wrong
#  if 1
wrong
#  else
wrong
#  endif
#else
#  ifdef HALF
line __LINE__
#  endif
#endif
#undef WIDTH
HALF AREA
  (5, 6)
)";
    support::TempFolder const folder;
    folder.write("header.h", header);
    // The header is needed twice: the peer reads it from the real folder, the reader from the
    // drive.
    files["header.h"] = header;
    support::PythonPeer cpp("tests/fs/oracles.py", {"cpp", folder.write("main.c", text)});
    std::string expected;
    for (std::string line; !(line = cpp.readLine()).empty();) {
        expected += (expected.empty() ? "" : "|") + line;
    }
    ASSERT_EQ(cpp.finish(), 0);

    MessageSink sink;
    std::string actual = preprocess(text, sink);
    // The two preprocessors space their output differently, so only the text without spaces is
    // compared.
    std::erase(actual, ' ');
    std::erase(expected, ' ');
    EXPECT_EQ(actual, expected);
    EXPECT_EQ(sink.text, "");
}

TEST_F(Preprocessor, Conditionals) {
    // Inside a skipped part neither an unknown directive nor a broken #if expression is reported,
    // but the inner #if still needs its own #endif. A hundred open #if are allowed, and the next
    // one is an error.
    expectAll({
        {"#if 0\na\n#elif 1\nb\n#else\nc\n#endif", "c"},
        {"#IF 1\na\n#Elif 0\nb\n#ELSE\nc\n#else\nd\n#endif", "a|b"},
        {"#if 0\n#bogus\n#if )\n#endif\n#endif\n# 12 \"x\"\na", "a"},
        {"#ifdef __TEXTIO__\n__FS_VERSION__\n#endif", "2.0"},
        {"a\n#if 1\nb", "a|b", "2 f(3): E0020: Unclosed #if, started at line 2"},
        {"#endif\na", "", "2 f(1): E0025: Unexpected #endif"},
        {repeated("#if 1\n", 101), "", "2 f(101): E0026: Too many nested #if directives"},
        {"#if 1/0", "", "2 f(1): E0042: Syntax error\n2 f(1): E0027: Wrong #if format - expression expected"},
    });
}

TEST_F(Preprocessor, MessagesAndPragmas) {
    expectAll({
        {"#warning  w\n#message  m\na\n#error  e\nb", "a",
         "3 f(1): W0001: #warning directive: w\n5 f(2): m\n2 f(4): E0001: #error directive:   e"},
        {"#WARNING w\na", "a", "3 f(1): W0001: #warning directive: w"},
        {"#pragma message(\"m\")\n #pragma warning (\"w\")\n#pragma once\na", "a",
         "5 f(1): m\n3 f(2): w\n3 f(3): W0002: Undefined #pragma directive"},
        {"#bogus\na", "", "2 f(1): E0022: Undefined preprocessor directive bogus"},
        {"#\na", "", "2 f(1): E0005: Keyword expected\n2 f(1): E0021: Preprocess directive expected"},
    });
}

TEST_F(Preprocessor, Macros) {
    std::string const tooLong = "Preprocessed string is too long";
    // The 20,000 lines of E all vanish before "-N" is reached. F finds its bracket beyond the
    // #undef and is still expanded, as it was defined when its name was read. A macro that yields
    // itself is stopped by the limit on the string, whether or not it grows. Names may have 63
    // characters, and a line may end before the bracket of a call but not between its arguments.
    expectAll({
        {"#define N 5\n#define E\n" + repeated("E\n", 20000) + "-N", "-5"},
        {"#define A 1\n#define A 2\n#undef B\nA\n'x", "2|'x",
         "3 f(2): Redefinition of define A\n3 f(3): Define B was not defined\n3 f(5): Unterminated string"},
        {"#define F(x) <x>\nF\n#undef F\n(1)", "<1>"},
        {"#define A A\nA", "", "2 f(2): " + tooLong},
        {"#define A A A\nA", "", "2 f(2): " + tooLong},
        {"#define A " + repeated(std::string(9000, '1') + "\\\n", 2), "", "2 f(2): " + tooLong},
        {"#define " + std::string(63, 'n') + " 1\n" + std::string(63, 'n'), "1"},
        {"#define " + std::string(64, 'n'), "", "2 f(1): E0006: Keyword is too long (max length: 64)"},
        {"#define A b \\", "", "2 f(1): Unexpected end of macro"},
        {"#define F(a b)", "", "2 f(1): , or ) expected"},
        {"#define F(" + repeated("a,", 20) + "b)", "", "2 f(1): Too many macro arguments"},
        {"#define F(a) a\nF(1,2)", "", "2 f(2): E0009: Unexpected character ','; ')' expected"},
        {"#define F(a) a\nF(1\n)", "", "2 f(2): End of line found in macro expansion"},
    });

    MessageSink sink;
    // Every F looks for its bracket on the next line and finds another F there. The chain must end
    // in an error instead of using up the stack.
    EXPECT_EQ(preprocess("#define F(a) a\n" + repeated("F\n", 5000), sink), "");
    EXPECT_THAT(sink.text, testing::HasSubstr("E0008"));
}

TEST_F(Preprocessor, LooksMacrosUpWithoutWalkingThroughThemAll) {
    std::string text;
    // With so many macros, a search through all of them at each definition would take billions of
    // steps.
    for (int i = 0; i < 50'000; ++i) {
        text += "#define m" + std::to_string(i) + "\n";
    }
    // Turning b into a and back never makes the line longer, so its length alone would not stop
    // it; the reader has to limit the replacements too.
    text += "#define z Z\nz\n#undef z\nz\n#define a b\n#define b a\n" + repeated("b ", 8000);
    MessageSink sink;
    EXPECT_EQ(preprocess(text, sink), "Z|z");
    EXPECT_EQ(sink.text, "2 f(50007): Preprocessed string is too long");
}

TEST(MacroList, StartsAnewOnceItIsCleared) {
    fs::MacroList macros;
    macros.Define("a", "1");
    macros.Clear();
    EXPECT_FALSE(macros.IsDefined("a"));
    macros.Define("b", "2");
    macros.Define("a", "3");
    int argCount = 0;
    char const* value = nullptr;
    // The new entries count from 0 again, in the order of their definition, and the old "a" must
    // not come back through a stale lookup.
    EXPECT_STREQ(macros.Get(0, &argCount, &value), "b");
    EXPECT_STREQ(macros.Find("a", nullptr), "3");
}

TEST_F(Preprocessor, GivesUpATextWhoseMacrosTakeForEver) {
    std::string text;
    for (int i = 0; i < 990; ++i) {
        text += "#define m" + std::to_string(i) + " m" + std::to_string(i + 1) + "\n";
    }
    // A line takes 990 replacements to get from m0 to m990, with 15,000 characters behind them. A
    // hundred such lines make about 99,000, so the limit has to hold for the text as a whole.
    text += "#define long " + std::string(15'000, '1') + "\n" + repeated("m0 long\n", 100);
    MessageSink sink;
    preprocess(text, sink);
    EXPECT_THAT(sink.text, testing::HasSubstr("Too many macros to expand"));
}

TEST_F(Preprocessor, IncludesLookBesideTheFileThenInTheFoldersThenPlainly) {
    struct Listener final : fs::IncludeListener {
        void OnInclude(char const* path) override { paths.push_back(path); }
        std::vector<std::string> paths;
    } listener;
    // The files called "hidden" show a wrong order: "a" must come from beside the including file
    // before "inc", and "b" from "inc" before the plain path. The includedir "./inc" is taken from
    // the folder of the including file.
    files = {{"top/dir/a", "\n\n__FILE__ __LINE__ __PATH__"},
             {"top/dir/inc/a", "hidden"},
             {"top/dir/inc/b", "b"},
             {"b", "hidden"},
             {"c", "c"}};
    MessageSink sink;
    EXPECT_EQ(preprocess("#pragma includedir(\"./inc\")\n#define NAME <a>\n#include NAME\n#include \"b\"\n"
                         "#include \"c\"\n__FILE__ __LINE__",
                         sink, "top/dir/main", &listener),
              "top/dir/a 3 \"top/dir/\"|b|c|top/dir/main 6");
    EXPECT_THAT(listener.paths, testing::ElementsAre("top/dir/a", "top/dir/inc/b", "c"));

    // An #if must be closed in the file that opened it, so "open" and "close" each fail on their
    // own. The count of includes covers the whole text, even when they are not nested: 10,000 pass
    // and the next one fails.
    files = {{"self", "#include <self>"}, {"open", "#if 1"}, {"close", "#endif"}, {"blank", "\n"}};
    expectAll({
        {repeated("#include <blank>\n", 10'001), "", "2 f(10001): E0024: Too many include files"},
        {"#include <self>", "", "2 self(1): E0024: Too many nested include files"},
        {"#include <open>\n#endif", "", "2 open(1): E0020: Unclosed #if, started at line 1"},
        {"#if 1\n#include <close>", "", "2 close(1): E0025: Unexpected #endif"},
        {"#include x", "", "2 f(1): E0002: String expected\n2 f(1): E0023: #include file name expected"},
    });
}

TEST_F(Preprocessor, SurvivesMangledText) {
    std::string const text =
        "#define F(a, b) #a ## b \\\n 'x' a\n#if (1+'a')*2\nF(F(1,2), \"\\\"\") F\n(3,4)\n#endif\n";
    auto const attempt = [](std::vector<std::byte> const& bytes) {
        MessageSink sink;
        preprocess(std::string(cstl::asText(bytes)), sink);
        return sink.text.empty();
    };
    // The messages go to the sink and not to the log, so a refusal is not expected to show up
    // there.
    support::expectSurvivesDamage(std::as_bytes(std::span(text)), attempt, {.expectsLoggedRefusals = false});
}

TEST(PreprocessorWithoutDrives, FindsNoIncludeAndTakesTheFolderFromTheName) {
    support::MountedFolder const folder;
    folder.write("a", "text");
    MessageSink sink;
    // The mounted folder does have "/a", but the reader looks only in drives and there are none.
    // The backslashes of the name become slashes in __PATH__, while the message keeps the name as
    // it was given.
    EXPECT_EQ(preprocess("__PATH__\n#include \"/a\"", sink, "x\\y\\f"), "\"x/y/\"");
    EXPECT_EQ(sink.text, "2 x\\y\\f(2): E0024: Can't find #include file \"/a\"");
}

} // namespace

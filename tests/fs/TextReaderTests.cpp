/*
 * Runs a text reader over texts held in memory and compares what it reads or reports. For single
 * reads, expectReads takes a read and a table of cases, gives each case a fresh reader and sink,
 * and checks the value or, once an error was counted, the message. The first two tests drive a
 * reader by hand to follow its line count, its multi-line mode and its opening over memory.
 */
#include "fs/FileStreamMem.h"
#include "fs/FileTextReader.h"
#include "tests/fs/MessageSink.h"
#include "tests/support/files/MemoryDrive.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

using Reader = fs::FILE_TEXT_READER;

/// A line, and either the value read from it or the message that it earns.
struct Case {
    std::string line;
    // For a failing line this is the message without the file name and line number, which
    // expectReads puts in front.
    std::string expected;
};

void expectReads(std::function<std::string(Reader&)> const& read, std::vector<Case> const& cases) {
    for (Case const& test : cases) {
        MessageSink sink;
        Reader reader("f", new fs::FILE_STREAM_MEM_CONST(test.line.c_str(), 0), &sink);
        reader.SetCommentToken("//");
        // The result is left unchecked, so the case with an empty line goes on to its read
        // whatever this returns.
        reader.ReadLine(false);
        std::string const value = read(reader);
        // A warning is no failure here: a read that merely warned is still compared by its value.
        bool const failed = reader.GetErrorCount() != 0;
        EXPECT_EQ(failed ? sink.text : value, failed ? "2 f(1): " + test.expected : test.expected)
            << test.line;
    }
}

TEST(TextReader, CountsLinesAndSkipsCommentsUnlessInMultiLineMode) {
    MessageSink sink;
    // The last line has 16385 characters and comes back in two pieces, 16383 and then 2, so the
    // reader counts six lines where the text has five.
    std::string const text = "a rem x\r\n\n  REM y\nb rem\n" + std::string(16385, 'c');
    Reader reader("dir/f.txt", new fs::FILE_STREAM_MEM_CONST(text.data(), text.size()), &sink);
    reader.SetCommentToken("rem");
    ASSERT_TRUE(reader.ReadLine(true));
    EXPECT_STREQ(reader.GetLine(), "a rem x");
    EXPECT_TRUE(reader.ExpectChar('a') && reader.ExpectChar(0));

    reader.SetMultiLine(true);
    EXPECT_TRUE(reader.ExpectKeyword("REM", 0) && reader.ExpectChar('x') && reader.ExpectChar('b'));
    EXPECT_FALSE(reader.ExpectKeyword("REM", 1));
    EXPECT_EQ(sink.text, "2 dir/f.txt(4): E0007: Unexpected keyword 'rem'; Expected keyword - REM");

    ASSERT_TRUE(reader.ReadLine(false) && reader.ReadLine(false));
    EXPECT_STREQ(reader.GetLine(), "cc");
    EXPECT_EQ(reader.GetLineNumber(), 6);
    EXPECT_FALSE(reader.ReadLine(false));
    reader.Rewind();
    // No ReadLine follows the rewind, so ReadChar has to fetch the first line by itself.
    EXPECT_EQ(reader.ReadChar(), 'a');
    EXPECT_EQ(reader.GetLineNumber(), 1);
}

TEST(TextReader, OverMemoryNeedsTheFileSystemAndMeasuresItsText) {
    MessageSink sink;
    // This call has to come before the file system object below, whose presence lets the later
    // calls succeed.
    EXPECT_EQ(Reader::OpenMemory("f", "ab", 0, &sink), nullptr);
    support::ExpandingFileSystem const fileSystem;
    // Size 0 measures the text up to its terminator and gives ab, while 1 cuts the same text to a.
    for (auto const& [size, expected] : {std::pair(0, "ab"), {1, "a"}}) {
        Reader* const reader = Reader::OpenMemory("f", "ab", size, &sink);
        ASSERT_TRUE(reader && reader->ReadLine(true));
        EXPECT_STREQ(reader->GetLine(), expected);
        EXPECT_TRUE(reader->Close());
    }
}

TEST(TextReader, ReadsCharactersAndKeywords) {
    std::string const endExpected = "E0012: Unexpected characters in line: end of line expected: ";
    // The end of the line is tested only after '=' was found, so a case earns one error at most.
    // An unexpected rest of 195 characters is quoted in the message, but one of 196 is left out
    // entirely.
    expectReads([](Reader& reader) { return std::to_string(reader.ExpectChar('=') && reader.ExpectChar(0)); },
                {{" = // c", "1"},
                 {"+", "E0009: Unexpected character '+'; '=' expected"},
                 {"// =", "E0008: Character expected"},
                 {"=" + std::string(195, 'x'), endExpected + std::string(195, 'x')},
                 {"=" + std::string(196, 'x'), endExpected}});
    expectReads(
        [](Reader& reader) {
            // Room for three characters and the terminator: a.1 fits, abcd does not, though the
            // message gives the length as 4.
            char word[4] = "";
            reader.SetKeywordChar('.');
            reader.ReadKeyword(word, sizeof(word));
            return std::string(word);
        },
        {{" a.1_b", "a.1"},
         {"abcd", "E0006: Keyword is too long (max length: 4)"},
         {"_", "E0005: Keyword expected"}});
}

TEST(TextReader, ReadsStrings) {
    auto const reading = [](auto method) {
        return [method](Reader& reader) {
            char text[6] = "";
            (reader.*method)(text, sizeof(text), "\"\"<>", 1);
            // Each warning adds one '!', so the unknown escape \q, read as q, yields q!. The text
            // counts up to its first NUL, which is why a\0b yields a.
            return text + std::string(reader.GetWarningCount(), '!');
        };
    };
    // Backslashes are plain characters here, and neighbouring strings join if their delimiters are
    // the same. In the first case "a\" and "b//" make five characters, the most that fits, and <c>
    // stays unread; <abc><def> would make six and fails.
    expectReads(reading(&Reader::ReadString), {{R"( "a\" "b//" <c>)", R"(a\b//)"},
                                               {"<a\"><b>", "a\"b"},
                                               {"\"\"", ""},
                                               {"abc", "E0002: String expected"},
                                               {">a<", "E0002: String expected"},
                                               {"\"abc", "E0003: String is not terminated"},
                                               {"<abc><def>", "E0004: String is too long (max length: 6)"}});
    expectReads(reading(&Reader::ReadCString), {{R"("\"\'\\\n\t")", "\"'\\\n\t"},
                                                {R"("a\0b")", "a"},
                                                {R"("\q")", "q!"},
                                                {R"("a\)", "E0003: String is not terminated"}});
}

TEST(TextReader, ReadsNumbersAlikeOnEveryTarget) {
    // A leading zero does not mean octal for ReadInt, so 010 is 10, and values above the signed
    // range stop at 2147483647.
    expectReads([](Reader& reader) { return std::to_string(reader.ReadInt()); },
                {{" -12x", "-12"},
                 {"010", "10"},
                 {"0X1f", "31"},
                 {"0xFFFFFFFF", "2147483647"},
                 {" // 1", "E0010: Integer value expected"},
                 {"x", "E0011: Integer value expected"}});
    // ReadUInt does take a leading zero as octal: 010 is 8 and 09 is an error. A negative number
    // wraps, -2 becoming 4294967294, while one that is too large stops at 4294967295.
    expectReads([](Reader& reader) { return std::to_string(reader.ReadUInt()); },
                {{"010", "8"},
                 {"0", "0"},
                 {"0xFFFFFFFE", "4294967294"},
                 {"-2", "4294967294"},
                 {"99999999999", "4294967295"},
                 {"09", "E0011: Integer value expected"}});
    expectReads([](Reader& reader) { return std::to_string(reader.ReadFloat()); },
                {{" -1.5e1,", "-15.000000"}, {"", "E0011: Floating point value expected"}});
}

TEST(TextReader, EvaluatesExpressions) {
    std::string const syntaxError = "E0042: Syntax error";
    // Operators of equal rank group from the right: 8-2-1 is 8-(2-1) = 7 and 16/4/2 is 16/(4/2) =
    // 8. Fractions are dropped before calculating, so 2.9*.5e1 is 2*5 = 10. Quoted characters form
    // a number byte by byte, 'AB' being 65*256+66 = 16706, with four at most. Division by zero and
    // very deep nesting end as syntax errors.
    expectReads(
        [](Reader& reader) {
            int value = 0;
            bool const succeeded = reader.ReadExpression(&value);
            EXPECT_EQ(succeeded, reader.GetErrorCount() == 0);
            return std::to_string(value);
        },
        {{"1+2*3", "7"},
         {"2*3+1 // c", "7"},
         {"8-2-1", "7"},
         {"16/4/2", "8"},
         {"-2*3", "-6"},
         {"( 1 + 2 ) * 3", "9"},
         {"'AB'", "16706"},
         {"0x10+010", "24"},
         {"0+10", "10"},
         {"2.9*.5e1", "10"},
         {"0x80000000/-1", "-2147483648"},
         {"1/0", syntaxError},
         {"1+", syntaxError},
         {std::string(16000, '('), syntaxError},
         {"(1", "E0041: Syntax error: ')' expected"},
         {"'ABCDE'", "E0042: Syntax error: ''' expected"}});
}

} // namespace

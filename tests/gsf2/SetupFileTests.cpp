/*
 * Loads setup files from text in memory and checks the values read, the error messages, the saved
 * form and the lookup through includes. The fixture's load() feeds a text to a GSF_FILE under that
 * file's own name, and messages collect in one string. Saved and included files live in a memory
 * drive. For lookups, files are first loaded, then registered with the root, and an EXPORTER_ITEM
 * is attached to one of them, which gathers its sections and those it includes.
 */
#include "fs/FileTextReaderC.h"
#include "fs/System.h"
#include "gsf2/ExporterItem.h"
#include "gsf2/GsfTextReader.h"
#include "gsf2/SystemRoot.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

namespace {

using namespace gsf2;
using testing::ElementsAre;
using testing::HasSubstr;

// Drops the level and keeps each line with a line feed, so tests can compare the entire output.
struct Messages : ovs::OUTPUT {
    void output(int, char const* line) override { text.append(line).append("\n"); }

    std::string text;
};

class SetupFile : public testing::Test {
protected:
    // The reader takes the name of the target, which is why messages cite that file. It is closed
    // on return, after the load has used the text.
    bool load(GSF_FILE& into, std::string const& text, int mask = GSF_FILE::LoadAll) {
        fs::Closing<fs::FILE_TEXT_READER> const reader(
            fs::FILE_TEXT_READER_C::OpenMemory(into.GetName(), text.data(), text.size(), &messages));
        return into.Load(reader.get(), mask);
    }

    bool load(std::string const& text, int mask = GSF_FILE::LoadAll) { return load(file, text, mask); }

    support::ExpandingFileSystem fileSystem;
    // The initialiser adds the drive to the file system, so `fileSystem` has to be declared first.
    // In the same way `file` needs `root`.
    support::MemoryDrive& drive = *fs::System::AddDrive<support::MemoryDrive>();
    Messages messages;
    SYSTEM_ROOT root;
    GSF_FILE file{&root, "vfx\\a.gsf"};
};

// Raw strings in this source end their lines with a line feed alone, while saved files use a
// carriage return and a line feed.
std::string withCrLf(std::string_view text) {
    std::string result;
    for (char const character : text) {
        result += character == '\n' ? "\r\n" : std::string(1, character);
    }
    return result;
}

TEST_F(SetupFile, ReadsEveryTypeOfValue) {
    // Keywords and names ignore case, and variables of different types may share a name, as speed
    // and Speed do.
    ASSERT_TRUE(load(R"(// parameters
#define SPEED 1.5
.sEtUp
  Bool on = 0x10   and the rest of the line is ignored
  Bool word = true
  Int speed = (2+3)*4
  Float Speed = SPEED
  Int later[-1]
  TextC joined = "a\n" "b"
  Text none
  Text pair[2] = {"a", "b"}
  File path = "a" "b"
  RGB three = {1, 2, 3}
  ARGB four = {0x1FF, 2, 3, 4}
  R2DV points[2] = {{0, 1}, {2.5, 3}}
.end of the section
)"));
    SETUP_SECTION const& section = *file.FindSetupSection("");
    // A Bool is reduced to 0 or 1, so 0x10 reads as 1. The word "true" is not an integer: it is
    // reported and leaves 0, but the load still succeeds.
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_BOOL>("ON"), 1);
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_BOOL>("word"), 0);
    EXPECT_THAT(messages.text, HasSubstr("vfx/a.gsf(5): E0011: Integer value expected"));
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_INT>("speed"), 20);
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_FLOAT>("speed"), 1.5f);
    EXPECT_TRUE(section.FindVariable(VAR_DESCRIPTOR::Int, "later")->isValueless);
    // A copy of a variable without values counts as having them.
    EXPECT_FALSE(section.FindVariable(VAR_DESCRIPTOR::Int, "later")->Clone()->isValueless);
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_TEXT>("joined"), "a\nb");
    // Adjacent strings are joined for a TextC, but a File keeps just the first.
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_FILE>("path"), "a");
    // RGB is stored as ARGB with an alpha of 0. In the next check the component 0x1FF comes out as
    // 0xFF.
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_ARGB>("three"), 0x00010203u);
    EXPECT_EQ(*section.Find<VAR_DESCRIPTOR_ARGB>("four"), 0xFF020304u);
    EXPECT_THAT(*section.Find<VAR_DESCRIPTOR_R2DV>("points", 1), ElementsAre(2.5f, 3));
    EXPECT_TRUE(file.HasSeenDirective());

    char const* text = "untouched";
    // An array needs an index within its range, and a single value accepts none. A refused call
    // leaves the output as it was.
    EXPECT_FALSE(section.GetText("pair", &text) || section.GetText("pair", &text, 2) ||
                 section.GetText("joined", &text, 0));
    EXPECT_STREQ(text, "untouched");
    EXPECT_TRUE(section.GetText("pair", &text, 1));
    EXPECT_STREQ(text, "b");
    // A text without a value is found, but yields null.
    EXPECT_TRUE(section.GetText("none", &text));
    EXPECT_EQ(text, nullptr);
}

TEST_F(SetupFile, NamesTheFileAndLineOfEachError) {
    std::string const longText = std::string(4095, 'x') + "\n";
    std::pair<std::string, char const*> const cases[] = {
        {"\nInt a", "(2): E0400 Dot with keyword expected"},
        {".Menu", "(1): E0401 Undefined keyword: Menu. Header/Setup/Dialog/Text expected"},
        {".Dialog\nanything", "(2): E0403"},
        {".Setup\n.Setup", "(2): E0404"},
        {".Setup\nLong a", "(2): E0410 Undefined variable type: Long. Keyword"},
        {".Setup\nInt = 1", "(2): E0411"},
        {".Setup\nInt a[0]", "(2): E0412"},
        {".Setup\nInt a[1025]", "(2): E0412"},
        {".Setup\nInt a 1", "(2): E0009"},
        {".Setup\nInt a[3] = {1, 2}", "(2): Unexpected error during loading the variable a"},
        {".Text\n" + longText + longText, "(3): E0414 .Text section too long (max 8192 characters\n"},
        {".Header\nNeed \"a\"", "(2): E0405 Undefined keyword: Need."},
        {".Header\nDepend \"a\" b", "(2): E0012"},
        {".Header\nComment " + std::string(257, 'x'), "(2): Comment string is too long"},
        {".Header\nInclude that", "(2): E0007"},
        {".Header\nRef \"" + std::string(128, 'x') + "\", null", "(2): Identifier is too long"},
        {".Header\nRef \"a\", 5", "(2): E407 'Null' or 'This'"},
        {".Header\nRef \"a\", ;", "(2): E406"},
        {".Header\nRef \"a\", null, \"./\"", "(2): Obsolete syntax"},
        {".Header\nForceOutput $other", "(2): Obsolete syntax"},
        {".Header\nRef \"a\", null shared", "(2): E407: NoShare"},
        {".Header\nRef \"a\", null deepnoshare 0", "(2): E408"},
        {".Header\nRef \"a\", null deepnoshare -3", "(2): E409"},
        {".Header\nDataFolderRoot \"../x\"\nDataFolderRoot \"../x\"\nDataFolderRoot \"c/y\"",
         "(4): DataFolderRoot already defined. Prev - "},
        {".Header\nDataFolder \"a\" \"x\"\nDataFolder \"A\" \"x\"\nDataFolder \"a\" \"y\"",
         "(4): DataFolder for 'a' already defined"},
        {".Setup\n.End\n#ERROR stop", "(3): E0001"},
        {"#include \"missing\"", "(1): E0024"},
        {"#if 1\n.Setup\n.End", "(3): E0020"},
    };
    for (auto const& [text, message] : cases) {
        messages.text.clear();
        EXPECT_FALSE(load(text)) << text;
        EXPECT_THAT(messages.text, HasSubstr(std::string("vfx/a.gsf") + message));
    }
    // All cases load into the same file without emptying it. Two of them complete a .Setup before
    // failing, so there is a second section at index 1.
    EXPECT_NE(file.GetSetupSection(1, nullptr), nullptr) << "sections before a failure stay";
}

TEST_F(SetupFile, LoadsOnlyTheKindsAskedForAndLeavesNothingBehind) {
    // Starts counting before the file exists; the inner block destroys the file before the balance
    // is read.
    support::PoolBalance const balance;
    {
        GSF_FILE partial(&root, "b.gsf");
        // Sections of other kinds are passed over unparsed, so the nonsense in the header is no
        // error.
        ASSERT_TRUE(load(partial, ".Text t\nx\n.End\n.Header\nnonsense\n.End\n.Setup Texture\n.End",
                         file.LoadSetups));
        EXPECT_EQ(partial.FindTextSection("t"), nullptr);
        EXPECT_EQ(partial.FindSetupSection(""), nullptr);
        EXPECT_NE(partial.FindSetupSection("TEXTURE"), nullptr);
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(SetupFile, SurvivesLoadSaveAndLoad) {
    ASSERT_TRUE(load(R"(.header h
 comment  free text
 depend "d"
 include THIS:Common
 include "a:b:c"
 ref "s:x", null
 loadref "s", this:y, $SELF deepnoshare 7
 exportref "s", "t:z", "out.sbf" noshare noshare
 forceoutput $primary
.end
.setup
 int a=5
 float speed=1.5
 bool n[3]
 text t="\"x\"\n"
 rgb c={1,2,255}
 rect r={1,2,3,4}
.end
.text note
  indented // comment

 line __LINE__
.end)"));
    // The saved form is normalised: deepnoshare brings noshare with it, a repeated noshare is
    // written once, and values not given become zeros. In the text section the comment goes but
    // the space before it stays, the blank line is dropped, and __LINE__ becomes 22, its line in
    // the source. The literal is split there so that the trailing space can be seen.
    std::string const expected = withCrLf(R"(//
// ORVEL Studio Game Setup Format version 2.0
//

//
// Header section
//
.Header h

Comment free text
Depend      "d"
Include     this:Common
Include     "a:b:c"
Ref         "s:x", Null
LoadRef     "s", This:y, $self noshare deepnoshare 7
ExportRef   "s", "t:z", "out.sbf" noshare
ForceOutput $primary
.End // Header section

//
// Setup section
//
.Setup
Int   a          = 5
Float speed      = 1.500000
Bool  n[3]       = {0, 0, 0}
Text  t          = "\"x\"\n"
ARGB  c          = {0x00, 0x01, 0x02, 0xFF}
Rect  r          = {1.000000, 2.000000, 3.000000, 4.000000}
.End // Setup section

//
// Text section
//
.Text note
)"
                                          "  indented \n"
                                          R"( line 22

.End // Text section

//
// End of file
//
)");
    // Items count from 0, the comment included. The target is split at its last colon: "a:b:c" is
    // section "c" of file "a:b".
    EXPECT_EQ(file.GetHeaderSection(0, "h")->GetItem(3)->target.file, "a:b");
    ASSERT_TRUE(file.Save(&messages));
    EXPECT_EQ(drive.files["vfx/a.gsf"], expected);

    // Saving what was saved must give the same bytes, so the written form is itself valid input
    // and loses nothing more.
    GSF_FILE again(&root, "again.gsf");
    ASSERT_TRUE(load(again, expected) && again.Save(&messages));
    EXPECT_EQ(drive.files["again.gsf"], expected);
    EXPECT_EQ(messages.text, "");
}

TEST_F(SetupFile, AFailedSaveLeavesTheTargetIntact) {
    // All three texts load without error but hold something that cannot be written: a File
    // variable, a Text without a value and a DataFolder.
    std::pair<char const*, char const*> const cases[] = {
        {".Setup\nFile f = \"a\"\n.End", "Can't save variable list: undefined type\n"},
        {".Setup\nText t\n.End", "Can't save variable list\n"},
        {".Header\nDataFolder \"a\" \"b\"\n.End", "Undefined command id in header section\n"}};
    for (auto const& [text, message] : cases) {
        GSF_FILE unsavable(&root, "b.gsf");
        drive.files["b.gsf"] = text;
        messages.text.clear();
        ASSERT_TRUE(load(unsavable, text));
        EXPECT_FALSE(unsavable.Save(&messages));
        EXPECT_EQ(messages.text, message);
        // The old content survives, so a failure must be found before the target is overwritten.
        EXPECT_EQ(drive.files["b.gsf"], text);
    }
}

TEST_F(SetupFile, PragmasAndTheRootConfigureTheNextReader) {
    drive.files["vfx/forced.h"] = "#include <shared.h>";
    drive.files["vfx/inc/shared.h"] = "#ifdef __TIZEN__\n#define VALUE GLOBAL\n#endif";
    // VALUE is defined under __TIZEN__ alone, so the last check depends on this platform setting.
    root.platformId = 13;
    root.globalDefines.Define("GLOBAL", "7");
    ASSERT_TRUE(load("#pragma globaldefine x\n#pragma forceinclude(\"./forced.h\")\n"
                     "#pragma includedir(\"./inc\")\n#pragma includedir(malformed"));

    ASSERT_TRUE(load(".Setup\nInt a = VALUE\n.End")) << messages.text;
    EXPECT_EQ(*file.FindSetupSection("")->Find<VAR_DESCRIPTOR_INT>("a"), 7);

    drive.files.erase("vfx/forced.h");
    // The forced include is still in force, so its absence fails even a correct text.
    EXPECT_FALSE(load(".Setup\n.End"));
}

TEST_F(SetupFile, AnItemPrefersItsOwnFileToWhatThatIncludes) {
    GSF_FILE base(&root, "VFX/Base.gsf");
    ASSERT_TRUE(load(base, ".Setup common\nFloat speed = 1\nInt count = 0x01020304\n.End"));
    ASSERT_TRUE(load(".Header\nInclude \"./base.gsf:Common\"\n.End\n"
                     ".Setup\nFloat speed = 2\n.End\n.Setup\nFloat speed = 3\n.End\n"
                     ".Header loop\nInclude this:loop\n.End"));
    // Loading alone does not make a file available to includes; it has to be registered first.
    EXPECT_FALSE(EXPORTER_ITEM().AttachSetup(&root, &messages, &file));
    EXPECT_EQ(messages.text, "File ./base.gsf not found\n");

    root.RegisterFile(base);
    root.RegisterFile(file);
    EXPORTER_ITEM item;
    ASSERT_TRUE(item.AttachSetup(&root, &messages, &file));
    float speed = 0;
    int32_t count = 0;
    // The file's own sections come before the included one, and the earlier of the two wins, so
    // speed is 2 and not 3 or 1. Only the base has count, and the last argument asks for its bytes
    // in reverse: 0x01020304 becomes 0x04030201.
    EXPECT_TRUE(item.GetFloat("speed", &speed) && item.GetInt("count", &count, scalar, true));
    EXPECT_FALSE(item.GetInt("missing", &count, scalar, true));
    EXPECT_EQ(speed, 2);
    EXPECT_EQ(count, 0x04030201);

    // The header "loop" includes itself, and attaching to it has to end in a refusal.
    EXPECT_FALSE(item.AttachSetup(&root, &messages, &file, "loop"));
}

TEST_F(SetupFile, AnItemMayHaveSectionsOfItsOwn) {
    // These are bodies without their .Setup lines, as Read() starts behind the keyword. The
    // leading line break ends that header line with no name given.
    char const* const lines = "\nFloat speed = 2\n.End\nFloat speed = 3\nInt count = 4\n.End";
    fs::Closing<fs::FILE_TEXT_READER> const source(
        fs::FILE_TEXT_READER_C::OpenMemory("own", lines, 0, &messages));
    auto const reader = _GSF_TEXT_READER::Wrap(*source, root);
    EXPORTER_ITEM item;
    for (int i = 0; i < 2; ++i) {
        auto section = std::make_unique<SETUP_SECTION>();
        ASSERT_TRUE(section->Read(*reader)) << messages.text;
        // Sections are searched in the order they are added: speed comes from the first, and
        // count, which that one lacks, from the second.
        item.AddSection(std::move(section), false);
    }
    float speed = 0;
    int32_t count = 0;
    EXPECT_TRUE(item.GetFloat("speed", &speed) && item.GetInt("count", &count));
    EXPECT_EQ(speed, 2);
    EXPECT_EQ(count, 4);
}

TEST_F(SetupFile, AnItemRefusesEndlessIncludes) {
    struct Case {
        int headerCount;
        int includesOfTheNext;
        int lastSetupCount;
    };
    for (auto const [headerCount, includesOfTheNext, lastSetupCount] :
         {Case{6000, 1, 1}, Case{30, 2, 1}, Case{1, 999, 10000}}) {
        std::string text;
        for (int i = 0; i < headerCount; ++i) {
            text += ".Header h" + std::to_string(i) + "\n";
            for (int copy = 0; copy < includesOfTheNext; ++copy) {
                text += "Include this:h" + std::to_string(i + 1) + "\n";
            }
            text += ".End\n";
        }
        // The last name exists just as setup sections, so every include finds its target and the
        // amount alone is the reason for the refusal.
        for (int i = 0; i < lastSetupCount; ++i) {
            text += ".Setup h" + std::to_string(headerCount) + "\n.End\n";
        }
        GSF_FILE chain(&root, "chain.gsf");
        ASSERT_TRUE(load(chain, text));
        root.RegisterFile(chain);
        messages.text.clear();
        EXPECT_FALSE(EXPORTER_ITEM().AttachSetup(&root, &messages, &chain, "h0"));
        EXPECT_EQ(messages.text, "File chain.gsf includes too many others\n");
    }
}

} // namespace

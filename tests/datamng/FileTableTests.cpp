/*
 * Exercises the table that maps file names to loaded sections, together with the ExtPtr references
 * that keep entries in use. The fixture keeps the table down to four names, so the tests can reach
 * its limit with a few files. Sections enter through a load or straight through setLoaded(), and
 * replace() changes which data a name stands for while pointers to it exist. The last test covers
 * the saving side, where references are collected from pointers.
 */
#include "datamng/AsyncFileLoader.h"
#include "datamng/FileTable.h"
#include "datamng/LoadFile.h"
#include "datamng/SectionData.h"
#include "datamng/SectionSaver.h"
#include "fs/FileStreamMem.h"
#include "ovs/Log.h"
#include "tests/datamng/Page.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

namespace {

using datamng::loadFile;
using sample::page;
using sample::Page;
using PagePtr = datamng::ExtPtr<Page>;

// Members are built in order of declaration, so the data folder is in place before the table's
// instance is fetched.
struct FileTable : testing::Test {
    static constexpr uint32_t capacity = 4;

    FileTable() {
        data.writeImage("/dir/a", page(1));
        data.writeImage("/b", page(2));
    }

    support::DataFolder data{capacity};
    support::LogCapture log{ovs::MSG_ERROR};
    datamng::FileTable& table = *datamng::FileTable::instance();
};

// The count is one throughout, so dropping the old reference before taking the new one would free
// the page in between. The name passed in may even be the string that getFileName() returned.
TEST_F(FileTable, KeepsAFileWhenItsLastReferenceIsReassignedToIt) {
    PagePtr file = loadFile<Page>("/dir/a");
    Page const* const root = file.get();
    PagePtr const& same = file;
    file = same;
    file.assignFile("\\DIR\\A");
    file.assignFile(file.getFileName());
    EXPECT_EQ(file.getChecked(), root);
    EXPECT_STREQ(file.getFileName(), "/dir/a");
    file.assignFile(nullptr);
    EXPECT_FALSE(table.isLoaded("/dir/a"));
}

TEST_F(FileTable, DirectPointersAreNotCounted) {
    // An ExtPtr needs the last bit of an address for itself, hence the even alignment. The odd
    // address further down is reported and stored with that bit cleared.
    alignas(2) char bytes[2] = {};
    datamng::ExtPtr<char> pointer = loadFile("/b");
    pointer.setPointer(bytes);
    // A direct pointer replaces the reference, and "/b" goes with its last one.
    EXPECT_FALSE(table.isLoaded("/b"));
    auto const copy = pointer;
    EXPECT_TRUE(copy.isLoaded() && copy.get() == bytes && !copy.getFileName());
    pointer.setPointer(bytes + 1);
    EXPECT_EQ(pointer.get(), bytes);
    EXPECT_EQ(log.count("last bit"), 2u);
}

TEST_F(FileTable, TakesDataThatNoLoaderHasRead) {
    // Eight bytes with the root at 4 leave exactly 4 bytes, enough for "abc" and its terminating
    // zero.
    datamng::SectionEntry const entry{
        .directory = fs::RelocatableBlock({}), .byteOrder = std::endian::native, .size = 8, .rootOffset = 4};
    auto section = std::make_unique<datamng::SectionData>(entry, mem::defaultPool());
    std::memcpy(section->root(), "abc", 4);
    datamng::ExtPtr<char> const file("/made");
    EXPECT_TRUE(table.setLoaded("\\MADE", std::move(section)));
    EXPECT_STREQ(file.get(), "abc");
    // Setting a null section unloads the name, even while a pointer still refers to it.
    EXPECT_TRUE(table.setLoaded("/made", nullptr));
    EXPECT_FALSE(table.isLoaded("/made"));
}

TEST_F(FileTable, RedirectsNamesButNeverInACircle) {
    PagePtr const file = loadFile<Page>("/dir/a");
    EXPECT_TRUE(table.replace("/dir/a", "/b", true));
    EXPECT_EQ(file->number, 2u);
    // "/dir/a" already stands for "/b", so the way back would close a circle and is refused.
    EXPECT_FALSE(table.replace("/b", "/dir/a", false));
    // Redirecting a name to itself, in any case, lifts the redirection. The last use of "/b" ends
    // with it.
    EXPECT_TRUE(table.replace("/dir/a", "/DIR/a", false));
    EXPECT_EQ(file->number, 1u);
    EXPECT_FALSE(table.isLoaded("/b"));
    EXPECT_FALSE(table.replace("/unknown", "/b", false));
    EXPECT_TRUE(log.contains("Attempted to call replace() while source file /unknown is not loaded"));
}

TEST_F(FileTable, FailsALoadOnceItIsFullOfNamesInUse) {
    // "/many" and its first three links fill the four entries, so the fourth link finds no room
    // and the whole load fails.
    data.writeImage("/many", page(3, {"/1", "/2", "/3", "/4"}));
    EXPECT_TRUE(loadFile<Page>("/many").isNull());
    EXPECT_TRUE(log.contains("no room for /4"));

    EXPECT_FALSE(table.isLoaded("/missing"));
    PagePtr const mentioned("/missing");
    // Each failed load has to give its entry back. Ten different names would otherwise fill the
    // table, and "/dir/a" could not be loaded. The name held by a pointer must survive all this.
    for (int number = 0; number < 10; ++number) {
        EXPECT_TRUE(loadFile<Page>(("/missing" + std::to_string(number)).c_str()).isNull());
    }
    PagePtr const file = loadFile<Page>("/dir/a");
    ASSERT_TRUE(file.isLoaded());
    EXPECT_STREQ(mentioned.getFileName(), "/missing");
    EXPECT_TRUE(table.replace("/missing", "/b", true));
    EXPECT_EQ(mentioned->number, 2u);
}

// A load under the old name must follow the redirection and not bring back the data of the
// original file.
TEST_F(FileTable, ARedirectedNameKeepsItsNewDataWhenItIsLoadedAgain) {
    PagePtr const file = loadFile<Page>("/dir/a");
    table.replace("/dir/a", "/b", true);
    EXPECT_TRUE(datamng::AsyncFileLoader("/dir/a").loadSync());
    EXPECT_EQ(file->number, 2u);
}

TEST_F(FileTable, PutsItsRootInFrontOfNames) {
    struct Case {
        char const* root;
        char const* full;
        char const* relative;
    };
    // Twelve characters including the terminator. "/other/12345" has twelve without it, so the
    // last call must fail.
    char out[12];
    // The root matches with or without a trailing separator, and also in the middle of a path:
    // "/x/dir//a" gives "a" for "/dir". With "/" both directions leave the path as it is, and a
    // root that does not occur in the path makes makeRelativePath fail.
    for (Case const& test : {Case{"/dir\\", "/dir/a", "a"},
                             {"/dir", "/dir/a", "a"},
                             {"/", "a", "/x/dir//a"},
                             {"/other", "/other/a", nullptr}}) {
        table.setRoot(test.root);
        EXPECT_TRUE(table.makeFullPath("a", out, sizeof(out)));
        EXPECT_STREQ(out, test.full);
        EXPECT_STREQ(table.makeRelativePath("/x/dir//a", out, sizeof(out)) ? out : nullptr, test.relative);
    }
    EXPECT_FALSE(table.makeFullPath("12345", out, sizeof(out)));
}

TEST_F(FileTable, SectionSaverRecordsOnlyReferencesToFiles) {
    fs::FILE_STREAM_MEM_WRITE stream(16);
    datamng::SectionSaver saver("/section", stream);
    PagePtr pointers[3];
    pointers[1].assignFile("/b");
    pointers[2].setPointer(&saver);
    for (uint32_t index = 0; index < 3; ++index) {
        // Each pointer is announced under two types at the same position, yet must count once. The
        // empty one yields nothing, the file reference one entry at offset 8, and the direct
        // pointer a single message.
        saver.onObject(&pointers[index], 8 * index, rtti::typeId<datamng::ExtPointerData>);
        saver.onObject(&pointers[index], 8 * index, rtti::typeId<PagePtr>);
    }
    EXPECT_EQ(saver.references(), (std::vector<datamng::SectionSaver::Reference>{{"/b", 8}}));
    EXPECT_EQ(
        log.count("Attempt to save data ExtPtr to section `/section`. Such pointer will be null on import"),
        1u);
}

} // namespace

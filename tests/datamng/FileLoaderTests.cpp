/*
 * Drives AsyncFileLoader through whole loads, single steps, competing loaders, cycles, failures
 * and damaged input. The fixture writes small files of Page objects, and Page records the order in
 * which pages are built and how many are alive, so the tests can check both sharing and cleanup.
 * The helpers consume that record as they read it, which makes the order of checks within a test
 * matter. Further down, files are assembled word by word to reach the format checks, and the last
 * test loads mutated files.
 */
#include "cstl/ByteWriter.h"
#include "datamng/AsyncFileLoader.h"
#include "datamng/DataMng.h"
#include "datamng/DoNothingPool.h"
#include "datamng/FileTable.h"
#include "datamng/LoadFile.h"
#include "datamng/SectionData.h"
#include "fs/async/Manager.h"
#include "ovs/Log.h"
#include "tests/datamng/Page.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/files/ManualDriver.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"
#include "tools/builder/DataFile.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using datamng::AsyncFileLoader;
using datamng::loadFile;
using sample::page;
using sample::Page;
using PagePtr = datamng::ExtPtr<Page>;
using State = AsyncFileLoader::State;
using Numbers = std::vector<uint32_t>;

// Page::built is static and outlives a test, so it is emptied before each one.
struct FileLoader : testing::Test {
    FileLoader() { Page::built.clear(); }

    /// "/book" has twelve sections, each leading to the next; the first also leads to "/a", and that to "/b".
    void writeBook() {
        builder::DataFile book;
        book.addImage("/book", page(0, {"/page1", "/a", "/A"}));
        for (uint32_t number = 1; number < 12; ++number) {
            // The comparison serves as the vector's length: one link for pages 1 to 10, none for
            // page 11, which ends the chain.
            std::vector<std::string> next(number < 11, "/page" + std::to_string(number + 1));
            book.addImage("/page" + std::to_string(number), page(number, next));
        }
        data.write("book", book.write());
        data.writeImage("/a", page(100, {"/b"}));
        data.writeImage("/b", page(101));
    }

    // Pages are built after what they refer to: "/b" (101) before "/a" (100), then the chain from
    // its end back to page 0. "/a" and "/A" must lead to one and the same page. This empties the
    // record of built pages, so a later takeBuilt() shows only what was built since.
    static void expectWholeBook(PagePtr const& book) {
        ASSERT_TRUE(book.getChecked());
        EXPECT_EQ(takeBuilt(), Numbers({101, 100, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0}));
        EXPECT_EQ(book->links[1]->links[0]->number, 101u);
        EXPECT_EQ(book->links[1], book->links[2]);
        Page const* last = book.get();
        while (!last->links.empty()) {
            last = last->links[0].get();
        }
        EXPECT_EQ(last->number, 11u);
    }

    // Copies and clears the record, so each call returns the pages built since the previous one.
    static Numbers takeBuilt() {
        Numbers numbers(Page::built.begin(), Page::built.end());
        Page::built.clear();
        return numbers;
    }

    /// The reads may all be over by the time that `start` returns, so the loader may already be further.
    static void stepUntil(AsyncFileLoader& loader, State state) {
        loader.start();
        // Relies on the order of the enumerators, and a load may go past the requested state.
        // Yielding gives the threads that do the reading a chance to run.
        while (loader.getState() < state) {
            loader.update();
            std::this_thread::yield();
        }
        ASSERT_NE(loader.getState(), State::Failed);
    }

    // The states in which a load can be overtaken or abandoned before it is done.
    static constexpr State unfinishedStates[] = {State::ReadingSections, State::LoadingDependencies,
                                                 State::PostLoading};

    support::DataFolder data;
    support::LogCapture log{ovs::MSG_WARNING};
};

TEST_F(FileLoader, LoadsTwelveSectionsAndTheirReferencesStepByStep) {
    writeBook();
    PagePtr const book("/book");
    AsyncFileLoader loader("/book");
    stepUntil(loader, State::LoadingDependencies);
    stepUntil(loader, State::PostLoading);
    // Even in PostLoading the file still counts as not loaded for those who hold a reference to
    // its name.
    EXPECT_FALSE(book.isLoaded());
    stepUntil(loader, State::Done);
    expectWholeBook(book);
    EXPECT_EQ(loader.getOwnSection()->root(), book.get());
    EXPECT_EQ(log.text(), "");
}

TEST_F(FileLoader, FreesEverySectionWithTheLastReference) {
    writeBook();
    // The returned pointer is a temporary that dies with this statement, and all fourteen pages
    // have to go with it.
    expectWholeBook(loadFile<Page>("/book"));
    EXPECT_EQ(Page::alive, 0);

    // Taken after one complete load and release, so that whatever the first load sets up for good
    // is not part of the comparison.
    support::PoolBalance const balance;
    {
        PagePtr book = loadFile<Page>("/book");
        expectWholeBook(book);
        // Both links hold "/a", so only clearing the two of them frees it, and "/b" along with it:
        // 14 - 2 = 12.
        book->links[1] = book->links[2] = PagePtr();
        EXPECT_EQ(Page::alive, 12);
        // The source of this assignment lives inside the page that the assignment releases. The
        // new reference has to be taken before the old one is dropped; then only page 0 goes and
        // 11 remain.
        book = book->links[0];
        EXPECT_EQ(Page::alive, 11);
    }
    EXPECT_EQ(Page::alive, 0);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(FileLoader, SharesSectionsThatAreLoadedAlready) {
    writeBook();
    // Keeping page 1 keeps the chain 1 to 11 alive, while pages 0, 100 and 101 are freed with the
    // temporary. The second load therefore builds just those three.
    PagePtr const tail = loadFile<Page>("/book")->links[0];
    takeBuilt();
    PagePtr const book = loadFile<Page>("/book");
    EXPECT_EQ(takeBuilt(), Numbers({101, 100, 0}));
    EXPECT_TRUE(AsyncFileLoader("/book").loadSync());
    EXPECT_EQ(takeBuilt(), Numbers());
}

// The second load starts and finishes while the first is stuck in each unfinished state. It must
// deliver the whole book on its own, and the first loader must then succeed without building a
// page again.
TEST_F(FileLoader, BuildsNothingTwiceWhenAnotherLoaderIsFaster) {
    writeBook();
    for (State const state : unfinishedStates) {
        AsyncFileLoader loader("/book");
        stepUntil(loader, state);
        PagePtr const book = loadFile<Page>("/book");
        expectWholeBook(book);
        EXPECT_TRUE(loader.loadSync());
        EXPECT_EQ(takeBuilt(), Numbers());
    }
}

// Both loaders have reached PostLoading for the same file when the first is destroyed. That must
// not take away what the second still needs.
TEST_F(FileLoader, OutlivesAnotherLoaderOfItsFile) {
    data.writeImage("/a", page(1));
    PagePtr const a("/a");
    std::optional<AsyncFileLoader> first("/a");
    stepUntil(*first, State::PostLoading);
    AsyncFileLoader second("/a");
    stepUntil(second, State::PostLoading);
    first.reset();
    EXPECT_TRUE(second.loadSync());
    EXPECT_TRUE(a.getChecked());
}

// "/b" is requested while a load of "/a" is under way, and "/a" refers back to "/b". The caller
// must get "/a" complete with its own link to "/c". The order 3, 1, 2 shows that "/a" does not
// wait for "/b", which would wait for "/a" in turn.
TEST_F(FileLoader, NeverShowsPartOfACircleOfFiles) {
    data.writeImage("/a", page(1, {"/b", "/c"}));
    data.writeImage("/b", page(2, {"/a"}));
    data.writeImage("/c", page(3));
    for (State const state : unfinishedStates) {
        AsyncFileLoader loader("/a");
        stepUntil(loader, state);
        PagePtr const b = loadFile<Page>("/b");
        ASSERT_TRUE(b.getChecked() && b->links[0].getChecked());
        EXPECT_TRUE(b->links[0]->links[1].getChecked());
        EXPECT_TRUE(loader.loadSync());
        EXPECT_EQ(takeBuilt(), Numbers({3, 1, 2}));
        // "/a" and "/b" hold references to each other, so their counts would never reach zero
        // unless one link is cut by hand.
        b->links[0].reset();
    }
    EXPECT_EQ(Page::alive, 0);
}

TEST_F(FileLoader, LoadsWhatARedirectedNameStandsFor) {
    data.writeImage("/a", page(1, {"/a"}));
    data.writeImage("/b", page(2, {"/a"}));
    // This reference makes the name known to the table; replace() refuses a source it does not
    // know.
    PagePtr const a("/a");
    ASSERT_TRUE(datamng::FileTable::instance()->replace("/a", "/b", false));
    EXPECT_TRUE(AsyncFileLoader("/a").loadSync());
    ASSERT_TRUE(a.getChecked());
    EXPECT_EQ(a->number, 2u);
    // Page 2 refers to "/a", which now stands for page 2 itself. The link has to be cut for the
    // page to be freed.
    a->links[0].reset();
}

TEST_F(FileLoader, RunsEachPostLoaderOnceAndOnlyInOrder) {
    data.writeImage("/a", page(1));
    PagePtr const a("/a");
    // With the first flag false the section arrives raw, which leaves the calls to its post loader
    // to this test.
    ASSERT_TRUE(AsyncFileLoader("/a", false).loadSync());
    datamng::SectionData& section = *a.getRecord()->section();
    section.postLoaderOnBeforeUnload();
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "when postLoaderOnAfterLoad() was not called"));
    section.postLoaderOnAfterLoad();
    section.postLoaderOnAfterLoad();
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Attempting to call postloader for second time"));
    EXPECT_EQ(Page::alive, 1);
    section.postLoaderOnBeforeUnload();
    EXPECT_FALSE(a.getChecked());
    // Releases the section, so the reference above must not be used after this line.
    a.getRecord()->setSection(nullptr);
    EXPECT_EQ(Page::alive, 0);

    builder::DataFile file;
    file.addPlain("/odd", builder::Bytes(4)).postLoaderId = 77;
    data.write("odd", file.write());
    // An unknown post loader id is reported as an error, yet the file still loads.
    EXPECT_FALSE(loadFile("/odd").isNull());
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Unknown postloader id: 77"));
}

// The files refer to each other and "/a" also to itself, so counting alone cannot free them.
// datamng::term() has to, and a pointer that survives it must report that nothing is loaded.
TEST_F(FileLoader, LoadsFilesThatReferToEachOther) {
    data.writeImage("/a", page(1, {"/b", "/a"}));
    data.writeImage("/b", page(2, {"/a"}));
    PagePtr const a = loadFile<Page>("/a");
    EXPECT_EQ(a->links[0]->links[0].getChecked(), a.get());
    datamng::term();
    EXPECT_EQ(Page::alive, 0);
    EXPECT_FALSE(a.isLoaded());
}

// When a file's only section has another name, both names lead to the same data. Names are also
// compared without regard to case and with backslashes as slashes, so "\\CASE" is found as
// "/case".
TEST_F(FileLoader, ReachesAnOnlySectionOfAnotherNameThroughTheFilesName) {
    data.write("alias", builder::dataFile("/real", page(1)));
    data.write("case", builder::dataFile("\\CASE", page(2)));
    {
        PagePtr const alias = loadFile<Page>("/alias");
        PagePtr const sameRecord = loadFile<Page>("/case");
        EXPECT_EQ(alias.get(), PagePtr("/real").getChecked());
        EXPECT_TRUE(AsyncFileLoader("/alias").loadSync());
        EXPECT_TRUE(AsyncFileLoader("/case").loadSync());
        EXPECT_EQ(takeBuilt(), Numbers({1, 2}));
    }
    EXPECT_TRUE(AsyncFileLoader("/alias").loadSync());
    EXPECT_EQ(Page::alive, 0);
}

// The first flag runs the post loaders, the second loads the references. Without post loading a
// section is loaded but raw: isLoaded() is true while getChecked() returns null.
TEST_F(FileLoader, HonoursItsTwoFlags) {
    writeBook();
    PagePtr const a("/a");
    EXPECT_TRUE(AsyncFileLoader("/a", true, false).loadSync());
    EXPECT_FALSE(a->links[0].isLoaded());
    PagePtr const b("/b");
    EXPECT_TRUE(AsyncFileLoader("/b", false, true).loadSync());
    EXPECT_TRUE(b.isLoaded() && !b.getChecked());
    EXPECT_EQ(takeBuilt(), Numbers({100}));
}

TEST_F(FileLoader, LeavesNoRawSectionBehindWhenItFailsOrIsAbandoned) {
    data.writeImage("/missing-link", page(1, {"/nowhere"}));
    data.writeImage("/invalid", page(Page::invalidNumber));
    data.writeImage("/invalid-link", page(1, {"/invalid"}));
    for (char const* name : {"/missing-link", "/invalid", "/invalid-link"}) {
        PagePtr const file(name);
        AsyncFileLoader loader(name);
        EXPECT_FALSE(loader.loadSync());
        // get() would also return a raw section, so null here proves that none was left behind.
        EXPECT_EQ(file.get(), nullptr) << name;
    }
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "failed to find and open file: /nowhere"));

    writeBook();
    PagePtr const book("/book");
    for (State const state : unfinishedStates) {
        {
            AsyncFileLoader loader("/book");
            stepUntil(loader, state);
        }
        EXPECT_FALSE(book.isLoaded());
    }
    EXPECT_EQ(Page::alive, 0);
}

/// One plain section "/hand" of 16 bytes whose second half refers to "/b". Its directory lies in two pieces.
builder::Bytes handMadeFile() {
    // The version word depends on the binding layout of this build; a file with the other one is
    // refused.
    uint32_t const version = cstl::hasBindingLayout ? 0x1200000B : 0x1240000B;
    // clang-format off
    uint32_t const words[] = {
        /* preamble */        0x11223344, 92,
        /* 0: offset table */ 8, 80,
        /* 8: directory */    version, 0x11223344, 1, 16,
        /* 24: section */     98, 16, 7, 0, 32, 0x01000000, 44,
        /* 52: references */  1, 64, 4, 1, 68,
        /* 72: their lists */ 8, 0x01000008,
        /* 80: names */       0x6E61682F, 0x64, 0x622F,
        /* data */            0, 0x2A, 0, 0,
    };
    // clang-format on
    builder::Bytes bytes;
    // Offsets in the listing count from behind the 8-byte preamble. The second word there, 92, is
    // the length up to the data. A directory pointer has the piece in its top byte and the offset
    // below it: 44 is piece 0, so 8 + 44 = 52, the references; 0x01000008 is piece 1, so 80 + 8 =
    // 88, the name "/b".
    cstl::ByteWriter(bytes).writeBytes(words, sizeof(words));
    return bytes;
}

// Notes which allocator ids a load asks for, and lets a test act at the moment of asking.
struct RecordingMap : datamng::IAllocatorMap {
    mem::PoolPtr const& getPool(uint32_t allocatorId) override {
        ids.push_back(allocatorId);
        onAsked();
        return pool;
    }

    mem::PoolPtr pool = mem::defaultPool();
    Numbers ids;
    std::function<void()> onAsked = [] {};
};

TEST_F(FileLoader, HoldsNoSlotOfItsDriverWhileItWaitsForAnUpdate) {
    std::string const contents(cstl::asText(builder::dataFile("/slow/a", page(1))));
    auto const driver = cstl::makeRef<support::ManualDriver>(contents, 1);
    ASSERT_TRUE(fs::async::Manager::instance()->mount(driver, "/slow"));
    // The directory arrives at once, and the section only after `start` has returned.
    driver->servesAtOnce = true;
    RecordingMap allocators;
    // The pool is asked for once the directory is known and before the section is read, so
    // switching here delays exactly the section's read.
    allocators.onAsked = [&] { driver->servesAtOnce = false; };
    {
        AsyncFileLoader loader("/slow/a", true, true, &allocators);
        loader.start();
        ASSERT_TRUE(driver->serveNext());
        driver->servesAtOnce = true;
        char byte;
        // The section has been served, but the loader has had no update since. This read of
        // another file through the same driver must still get its turn.
        EXPECT_TRUE(fs::async::FileHandle("/slow/other")->readSync(0, 1, &byte));
        EXPECT_TRUE(loader.loadSync());
    }
    fs::async::Manager::instance()->unmount("/slow");
}

TEST_F(FileLoader, LoadsAFileAssembledByHand) {
    data.write("hand", handMadeFile());
    data.writeImage("/b", page(101));
    RecordingMap allocators;
    datamng::ExtPtr<uint32_t> file("/hand");
    EXPECT_TRUE(AsyncFileLoader("/hand", true, true, &allocators).loadSync());
    ASSERT_TRUE(file.getChecked());
    EXPECT_EQ(*file.get(), 0x2Au);
    // The section is aligned to 32 and its root lies 4 bytes in, as the directory says.
    EXPECT_EQ(reinterpret_cast<uintptr_t>(file.get()) % 32, 4u);
    EXPECT_EQ((*reinterpret_cast<PagePtr*>(file.get() + 1))->number, 101u);
    // 7 is the id in the hand-made section, and 0 that of "/b".
    EXPECT_EQ(allocators.ids, Numbers({7, 0}));
    // The section is plain data without a Page, so asking for it as a Page yields null although it
    // is loaded.
    EXPECT_TRUE(loadFile<Page>("/hand").isNull());
    file.reset();
    EXPECT_EQ(Page::alive, 0);

    allocators.pool = mem::PoolPtr(&datamng::DoNothingPool::defaultInstance);
    EXPECT_FALSE(AsyncFileLoader("/hand", true, true, &allocators).loadSync());
}

TEST_F(FileLoader, SaysWhyItRefusesAFile) {
    struct Case {
        std::vector<std::pair<size_t, uint32_t>> changedWords;
        char const* message;
    };
    // Indices count 32-bit words from the start of the file. Word 12 is the alignment, and 24 is
    // no power of two. Word 17 is the root's offset and word 20 the place of the reference; 16
    // equals the section's size, so both point just past its end. Word 27 is the reference's own
    // field in the data, which must be zero in the file. 184549394 is 0x0B000012, the patched
    // version word.
    Case const cases[] = {
        {{{0, 1}}, "Wrong datamng file format (incorrect marker)"},
        {{{0, 0x44332211}, {1, 0x5C000000}, {4, 0x0B000012}}, "/hand: 184549394, current is "},
        {{{4, cstl::hasBindingLayout ? 0x1240000B : 0x1200000B}}, "Incorrect datamng file version"},
        {{{1, 0xFFFFFFFC}}, "Failed to read datamng file header"},
        {{{6, 0x10000000}}, "Damaged datamng directory"},
        {{{8, 0xFFFFFFFF}}, "Damaged datamng directory"},
        {{{12, 24}}, "Damaged datamng directory"},
        {{{17, 16}}, "Damaged datamng directory"},
        {{{20, 16}}, "Damaged datamng directory"},
        {{{27, 1}}, "failed to register section /hand"},
    };
    for (Case const& test : cases) {
        builder::Bytes bytes = handMadeFile();
        for (auto const& [index, value] : test.changedWords) {
            cstl::ByteWriter(bytes).patch(index * sizeof(value), value);
        }
        data.write("hand", bytes);
        log.clear();
        EXPECT_FALSE(AsyncFileLoader("/hand").loadSync());
        EXPECT_TRUE(log.contains(test.message)) << test.message << "\n" << log.text();
    }
    data.write("empty", "");
    EXPECT_FALSE(AsyncFileLoader("/empty").loadSync());
    EXPECT_TRUE(log.contains("failed to get size for file: /empty"));
    EXPECT_FALSE(AsyncFileLoader(std::string(300, 'x').c_str()).loadSync());
}

/// Plain sections "/a" that all cover the same 4 KB and refer to "/b" in one field, which they may list
/// often.
builder::Bytes overlappingFile(uint32_t sectionCount, uint32_t referenceCount) {
    constexpr uint32_t dataSize = 4096;
    constexpr uint32_t pointer = 1 << 24;
    // The offset table and the directory's head take 24 bytes, and each section entry 28. Four
    // sections put the table at 24 + 4 * 28 = 136.
    uint32_t const table = 24 + 28 * sectionCount;
    uint32_t const end = table + 32 + 4 * referenceCount;
    builder::Bytes bytes;
    cstl::ByteWriter writer(bytes);
    auto const write = [&](std::initializer_list<uint32_t> words) {
        for (uint32_t const word : words) {
            writer.write(word);
        }
    };
    // Piece 1 starts at 0, so a pointer into it is simply an offset from behind the preamble.
    write({0x11223344, end, 8, 0});
    write({cstl::hasBindingLayout ? 0x1200000B : 0x1240000B, 0, sectionCount, pointer + 24});
    for (uint32_t i = 0; i < sectionCount; ++i) {
        write({end + 8, dataSize, 0, 0, 8, pointer + table + 24, pointer + table});
    }
    write({referenceCount, pointer + table + 32, 0, 1, pointer + table + 20});
    write({pointer + table + 28, 0x612F, 0x622F});
    // The zeros serve as the list of reference places, all of them at offset 0, and as the data
    // that the sections share.
    writer.writeZeros(4 * referenceCount + dataSize);
    return bytes;
}

TEST_F(FileLoader, BoundsWhatTheSectionsOfASmallFileCanAskFor) {
    // References stay unloaded, as this test writes no "/b".
    auto const load = [] { return AsyncFileLoader("/a", true, false).loadSync(); };
    data.write("a", overlappingFile(4, 1));
    EXPECT_TRUE(load());
    EXPECT_EQ(log.text(), "");
    // 200 sections of 4096 bytes would ask for 819200 bytes from a file of under 10 KB. In the
    // second file, 5000 references are more than 4096 bytes can hold, even at 4 bytes each.
    for (builder::Bytes const& file : {overlappingFile(200, 1), overlappingFile(1, 5000)}) {
        data.write("a", file);
        log.clear();
        EXPECT_FALSE(load());
        EXPECT_TRUE(log.contains("Damaged datamng directory")) << log.text();
    }
}

TEST(DamagedDataFile, LoadsOrFailsCleanly) {
    support::MountedFolder folder;
    folder.write("b", builder::dataFile("/b", page(2)));
    builder::DataFile file;
    file.addImage("/a", page(0, {"/inner", "/b"}));
    file.addImage("/inner", page(1, {"/b"}));
    // Sets the file system's table up and tears it down for each mutation, so no attempt sees data
    // of an earlier one. A damaged file may fail or load, but a link that passes getChecked() must
    // lead to a finished page.
    auto const attempt = [&](builder::Bytes& bytes) {
        folder.write("a", bytes);
        datamng::init("", 20, 4096);
        PagePtr root = loadFile<Page>("/a");
        bool const isLoaded = !root.isNull();
        // Testing isLoaded first keeps a null root from being dereferenced.
        for (size_t index = 0; isLoaded && index < root->links.size(); ++index) {
            Page const* const linked = root->links[index].getChecked();
            EXPECT_TRUE(!linked || linked->isAlive);
        }
        root.reset();
        datamng::term();
        EXPECT_EQ(Page::alive, 0);
        return isLoaded;
    };
    support::expectSurvivesDamage(file.write(), attempt, {.mutations = 1500});
}

} // namespace

/*
 * Tests how the Manager's mount table normalises paths, picks the drivers to ask and lets go of
 * them. Spy drivers refuse every open and note the question, so one lookup shows the whole order
 * of the search. The fixture makes a new table for each test, and some tests destroy it early, so
 * destroying it twice must do no harm.
 */
#include "fs/async/Manager.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/files/ManualDriver.h"

#include <gmock/gmock.h>

namespace {

using namespace fs::async;
using testing::ElementsAre;

class MountTable : public testing::Test {
protected:
    MountTable() { Manager::createInstance(20); }
    ~MountTable() override { Manager::destroyInstance(); }

    /// Mounts a driver that has no files, but tells of every question and of its end.
    bool mountSpy(std::string const& name, char const* path) {
        auto const driver = cstl::makeRef<support::ManualDriver>();
        // Returning false sends the search on to the next mount that matches. The notes go into
        // the fixture's vectors, which still exist when its destructor destroys the table.
        driver->onOpen = [=, this](char const* remainder) {
            asked.push_back(name + ":" + remainder);
            return false;
        };
        driver->onDestroyed = [=, this] { destroyed.push_back(name); };
        return Manager::instance()->mount(driver, path);
    }

    std::vector<std::string> whoIsAskedFor(std::string const& path) {
        asked.clear();
        EXPECT_EQ(Manager::open(path.c_str()), nullptr);
        return asked;
    }

    std::vector<std::string> asked;
    std::vector<std::string> destroyed;
};

TEST_F(MountTable, NormalisesPaths) {
    // A "." is dropped only when a slash follows it, so "/a/." stays as it is, and ".." is left
    // for the drivers to judge.
    std::pair<char const*, char const*> const cases[] = {
        {"", "/"},        {"data\\x.bin", "/data/x.bin"}, {"//a///b", "/a/b"},    {"/a/././b", "/a/b"},
        {"./a", "/a"},    {"\\A/.//b/", "/A/b/"},         {"/a/../b", "/a/../b"}, {"/a/.", "/a/."},
        {"a./b", "/a./b"}};
    for (auto const& [in, expected] : cases) {
        PathBuffer out;
        ASSERT_TRUE(Manager::normalizePath(out, in));
        EXPECT_STREQ(out, expected);
    }
}

TEST_F(MountTable, AsksPlainPrefixesLongestFirstAndEqualOnesInMountOrder) {
    mountSpy("root", "/");
    mountSpy("first", "/textures");
    mountSpy("short", "tex");
    mountSpy("second", "\\textures");
    mountSpy("upper", "/Textures");
    // "/tex" also matches as a plain prefix and gets "tures/a.png". "/Textures" is not asked,
    // because case counts here.
    EXPECT_THAT(whoIsAskedFor("textures/a.png"),
                ElementsAre("first:/a.png", "second:/a.png", "short:tures/a.png", "root:textures/a.png"));

    EXPECT_FALSE(Manager::instance()->unmount("/none"));
    EXPECT_TRUE(Manager::instance()->unmount("textures"));
    EXPECT_THAT(whoIsAskedFor("/textures"), ElementsAre("second:", "short:tures", "root:textures"));
}

TEST_F(MountTable, RefusesWhatDoesNotFit) {
    // The slash put in front makes 260 characters of these 259, one too many. A name of 258 still
    // fits.
    EXPECT_FALSE(mountSpy("long", std::string(259, 'x').c_str()));
    for (int i = 0; i < 20; ++i) {
        ASSERT_TRUE(mountSpy("root", "/"));
    }
    EXPECT_FALSE(mountSpy("extra", "/"));
    // All 20 mounts match, but a lookup asks no more than 16 of them.
    EXPECT_EQ(whoIsAskedFor(std::string(258, 'x')).size(), 16u);
    EXPECT_EQ(whoIsAskedFor(std::string(259, 'x')).size(), 0u);
}

TEST_F(MountTable, ReleasesDriversNewestFirst) {
    // The lengths differ, so that the order of the search, a, c, b, cannot be mistaken for the
    // order of release.
    mountSpy("a", "/long/path");
    mountSpy("b", "/");
    mountSpy("c", "/mid");
    Manager::destroyInstance();
    EXPECT_THAT(destroyed, ElementsAre("c", "b", "a"));
}

TEST_F(MountTable, FilesThatOutliveTheTableFailTheirReads) {
    auto const driver = cstl::makeRef<support::ManualDriver>();
    driver->servesAtOnce = true;
    Manager::instance()->mount(driver, "/");
    FileHandle file("a");
    EXPECT_EQ(support::readRange(file, 1, 2), "12");

    Manager::destroyInstance();
    EXPECT_EQ(support::readRange(file, 1, 2), support::readFailed);
    EXPECT_EQ(Manager::open("a"), nullptr);
    // Without a table this leaves the file open, as the count shows. The handle's own close()
    // still reaches the driver.
    Manager::closeFile(file.get());
    EXPECT_EQ(driver->getOpenFileCount(), 1u);
    file.close();
    EXPECT_EQ(driver->getOpenFileCount(), 0u);
}

} // namespace

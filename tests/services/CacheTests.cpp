/*
 * Writes cache files below a temporary application root and reads them back straight from the
 * disk, past the cache's own code. The cases cover replacing and clearing, names that must be
 * refused, and a write that breaks off half way. A refused or failed write must return false and
 * leave the disk as it was.
 */
#include "game/cache/Cache.h"
#include "os/tizen/Tackle.h"
#include "tests/support/game/GameRun.h"

#include <csignal>
#include <filesystem>
#include <sys/resource.h>

namespace {

class Cache : public testing::Test {
protected:
    Cache() {
        setenv("OSP_APP_ROOT", root.path().c_str(), 1);
        os::tizen::Tackle::createInstance();
    }
    // This body runs before the members are destroyed, so the instance goes while its root folder
    // still exists.
    ~Cache() override { os::tizen::Tackle::destroyInstance(); }

    static bool write(std::string const& name, std::string const& contents) {
        return cache::writeFile(name.c_str(), contents.data(), contents.size());
    }
    std::string read(std::string const& name) const {
        return support::readSourceFile(root.path("data/cache/0-19/" + name));
    }

    support::TempFolder root;
};

} // namespace

TEST_F(Cache, ReplacesFilesAndComesBackAfterItIsCleared) {
    // The backslash counts as a separator, so both writes reach the same file, and "..c" is an
    // ordinary name. The second text is shorter, so any rest of the first would show.
    EXPECT_TRUE(write("a/b\\..c", "a longer text"));
    EXPECT_TRUE(write("a/b/..c", "short"));
    EXPECT_EQ(read("a/b/..c"), "short");

    cache::clearCache();
    EXPECT_FALSE(std::filesystem::exists(cache::getCacheFolder()));
    // Clearing again with no folder left must do no harm, and the next write has to create the
    // folder anew.
    cache::clearCache();
    EXPECT_TRUE(cache::writeFile("empty", nullptr, 0));
    EXPECT_EQ(read("empty"), "");
}

TEST_F(Cache, RefusesNamesThatLeadElsewhere) {
    // Folder, one more character and name come to 259 together. With a folder of 59 characters the
    // longest name has 199, and one of 200 is refused.
    std::string const longest(259 - cache::getCacheFolder().size() - 1, 'n');
    for (std::string const& name :
         {std::string(".."), std::string("..\\x"), std::string("a/../../x"), longest + "n"}) {
        EXPECT_FALSE(write(name, "x")) << name;
    }
    EXPECT_FALSE(cache::writeFile(nullptr, "x", 1));
    EXPECT_FALSE(std::filesystem::exists(root.path("data/cache")));
    EXPECT_TRUE(write(longest, "x"));
}

TEST_F(Cache, KeepsTheOldFileWhenTheNewOneDoesNotFit) {
    ASSERT_TRUE(write("file", "good"));
    rlimit original;
    getrlimit(RLIMIT_FSIZE, &original);
    // Going over the file size limit raises SIGXFSZ, which ends the process by default. When it is
    // ignored, the write returns an error instead.
    auto const handler = std::signal(SIGXFSZ, SIG_IGN);
    // The short text fails only when it is flushed.
    for (size_t const size : {100, 100'000}) {
        // Only the soft limit is lowered. The hard limit stays, or an ordinary process couldn't
        // raise the soft one again.
        rlimit const tiny{10, original.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tiny);
        bool const isWritten = write("file", std::string(size, 'x'));
        // The limit holds for every file this process writes, so it is lifted before anything is
        // checked or reported.
        setrlimit(RLIMIT_FSIZE, &original);
        EXPECT_FALSE(isWritten) << size;
        EXPECT_EQ(read("file"), "good");
    }
    std::signal(SIGXFSZ, handler);
}

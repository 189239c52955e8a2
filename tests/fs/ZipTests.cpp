/*
 * Mounts zip archives in the asynchronous file manager and compares what is read through them with
 * the bytes that went in. A test has makeArchive build the archive in a Python process and then
 * calls mount, since the driver opens the archive when it is created. The fixture shares the
 * source bytes and the captured log, by which the tests tell a silent refusal from a reported one.
 */
#include "fs/async/Manager.h"
#include "fs/zip/DriverZipfile.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/python_peer/PythonPeer.h"

namespace {

using namespace fs::async;
using namespace support;
using fs::async::zip::DriverZipfile;

class Zip : public testing::Test {
protected:
    // Replaces source as well, so later comparisons refer to the newest archive. A failed
    // assertion leaves just this helper, not the test that called it.
    void makeArchive(size_t entrySize) {
        source = sampleBytes(entrySize);
        ASSERT_EQ(
            PythonPeer("tests/fs/oracles.py", {"zip", archive, folder.write("source", source)}).finish(), 0);
    }

    void mount(uint32_t compressedPolicy = DriverZipfile::Open, uint32_t storedPolicy = DriverZipfile::Open) {
        // Frees the mount point first, so that a test can mount again after the archive has
        // changed.
        Manager::instance()->unmount("/zip");
        Manager::instance()->mount(
            cstl::makeRef<DriverZipfile>(2, archive.c_str(), compressedPolicy, storedPolicy), "/zip");
    }

    MountedFolder folder;
    // Initialised from folder, which therefore has to be declared before it.
    std::string const archive = folder.path("a.zip");
    std::string source;
    LogCapture log;
};

TEST_F(Zip, StoredEntriesReadAnywhereAndCompressedOnesForward) {
    makeArchive(200000);
    mount();
    expectRandomRanges("/zip/stored.bin", source);
    EXPECT_TRUE(readAll("/zip/dir/packed.bin") == source);
    EXPECT_EQ(readAll("/zip/Stored.bin"), openFailed);
    EXPECT_EQ(log.text(), "");

    FileHandle const file("/zip/dir/packed.bin");
    EXPECT_EQ(readRange(file, 0, 100), source.substr(0, 100));
    EXPECT_EQ(readRange(file, 100, 100), source.substr(100, 100));
    // Going back from 200 to 50 would mean inflating the entry anew, so the read is refused, yet
    // the handle stays usable for the forward jump to 1000.
    EXPECT_EQ(readRange(file, 50, 10), readFailed);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Compressed files can be read only in stream mode"));
    EXPECT_EQ(readRange(file, 1000, 10), source.substr(1000, 10));
    EXPECT_EQ(log.count("making fast-forward while inflating"), 4u);

    // Starts at 1010, where the last read ended, and moves on by the size just read plus a gap, so
    // it never goes back. The farthest end is 179999 + 20000 = 199999, still inside the entry.
    std::mt19937 random(3);
    for (size_t offset = 1010, size = 0; offset < 180000; offset += size + random() % 9000) {
        size = random() % 20000 + 1;
        ASSERT_TRUE(readRange(file, offset, size) == source.substr(offset, size)) << offset;
    }
}

TEST_F(Zip, PoliciesWarnOrRefuse) {
    makeArchive(100);
    mount(DriverZipfile::OpenWithWarning, DriverZipfile::Refuse);
    EXPECT_EQ(readAll("/zip/stored.bin"), openFailed);
    EXPECT_EQ(readAll("/zip/dir/packed.bin"), source);
    // Comparing the whole log also shows that the refused stored entry left no line in it.
    EXPECT_EQ(log.text(), "Warning fs/async/zip> In-zip (" + archive +
                              ") file with name /dir/packed.bin is compressed\n");
}

TEST_F(Zip, AMissingArchiveHasNoFilesAndATruncatedEntryFailsItsRead) {
    mount();
    EXPECT_TRUE(log.contains(ovs::MSG_CRITICAL, "zip_open(\"" + archive + "\") failed with code: 9"));
    EXPECT_EQ(readAll("/zip/stored.bin"), openFailed);

    makeArchive(200000);
    mount();
    // The damage shows only when a read reaches it: the entry opens and its first 1000 bytes are
    // right, while reading to the end fails.
    EXPECT_EQ(readRange(FileHandle("/zip/cut.bin"), 0, 1000), source.substr(0, 1000));
    EXPECT_EQ(readAll("/zip/cut.bin"), readFailed);
    EXPECT_EQ(readAll("/zip/torn.bin"), openFailed);
}

TEST_F(Zip, SurvivesDamagedArchives) {
    makeArchive(60);
    auto const sound = readWholeFile("a.zip").value();
    // The fixture's manager has to go first, because each attempt sets up one of its own and drops
    // it at its end.
    Manager::destroyInstance();
    auto const attempt = [&](std::vector<std::byte> const& bytes) {
        cstl::ScopedSingleton<Manager> const manager(1u);
        // The changed bytes must be in place before mount, which opens the archive.
        folder.write("a.zip", bytes);
        mount();
        return readRange(FileHandle("/zip/stored.bin"), 0, 60) == source &&
               readRange(FileHandle("/zip/dir/packed.bin"), 10, 50) == source.substr(10);
    };
    // An entry whose name is damaged is just not found, and the fixture's own log grows meanwhile.
    expectSurvivesDamage(sound, attempt,
                         {.mutations = 300, .expectsLoggedRefusals = false, .expectsNoLeaks = false});
}

} // namespace

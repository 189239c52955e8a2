/*
 * Puts the file drivers through reads by way of the global Manager and checks what comes back: the
 * stored bytes, a failed open or a failed read. A test fills `folder`, lets a create function put
 * its new driver into `driver`, mounts that and opens paths below the mount point. Two tests also
 * start requests by hand, to see when and how they complete.
 */
#include "fs/async/Manager.h"
#include "fs/async/memory/DriverMemoryFile.h"
#include "fs/async/multimount/MultiMountDriver.h"
#include "fs/async/posix/DriverPosixPath.h"
#include "fs/async/remap/RemapDriver.h"
#include "fs/async/synccompletion/SyncCompletionDriver.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/files/ManualDriver.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

namespace {

using namespace fs::async;
using namespace support;
using testing::ElementsAre;

class Drivers : public testing::Test {
protected:
    void mountAt(char const* path) { ASSERT_TRUE(Manager::instance()->mount(driver, path)); }

    MountedFolder folder;
    DriverPtr driver;
    std::string const source = sampleBytes(200000);
};

TEST_F(Drivers, NativeFilesReadAsTheyAreStored) {
    folder.write("dir/a.bin", source);
    folder.write("empty", "");
    expectRandomRanges("dir\\a.bin", source);
    EXPECT_EQ(readWholeFile("empty"), std::vector<std::byte>());
    EXPECT_EQ(readWholeFile("missing"), std::nullopt);

    // The handle is opened while the file has 200000 bytes, then the file shrinks to 5. A read of
    // 100 must fail as a whole and not pass off the 5 bytes as a success.
    FileHandle const shrinking("dir/a.bin");
    folder.write("dir/a.bin", "short");
    EXPECT_EQ(readRange(shrinking, 0, 100), readFailed);
}

TEST_F(Drivers, NativePathsStayBelowTheRoot) {
    TempFolder const outer;
    std::string const secret = outer.write("secret", "s");
    outer.write("root/sub/inner", "i");
    posix::createDriverPosixPath(driver, 1, outer.path("root").c_str());
    mountAt("/jail");
    EXPECT_EQ(readAll("/jail/sub/../sub/inner"), "i");
    // `secret` lies beside the root, so the first two paths would reach a real file if ".." were
    // followed upwards. The third leaves the root and comes back in by name; it must fail too,
    // although it ends at a file inside.
    for (char const* path : {"/jail/../secret", "/jail/sub/../../secret", "/jail\\.\\..\\root/sub/inner"}) {
        EXPECT_EQ(readAll(path), openFailed) << path;
    }

    posix::createDriverPosixPath(driver, 1, "");
    EXPECT_EQ(driver->openFileLocked(secret.c_str()), nullptr);
}

TEST_F(Drivers, OverLongPathsFailTheCreationOrTheOpen) {
    std::string const tooLong(260, 'x');
    // The offset of one leaves 259 characters, which the posix driver already refuses. The two
    // drivers below get all 260.
    posix::createDriverPosixPath(driver, 1, tooLong.c_str() + 1);
    EXPECT_FALSE(driver);
    remap::createRemapDriver(driver, tooLong.c_str());
    EXPECT_FALSE(driver);
    synccompletion::createSyncCompletionDriver(driver, 1, tooLong.c_str(), 16);
    EXPECT_FALSE(driver);

    std::string const name(250, 'n');
    folder.write(name, "fits the mount table, but not behind the root");
    EXPECT_EQ(readAll(name.c_str()), openFailed);
}

TEST_F(Drivers, AMemoryBlockIsOneFileThatCompletesInsideStart) {
    memory::createDriverMemoryFile(driver, source.data(), 200000);
    mountAt("/mem/blob");
    expectRandomRanges("/mem/blob", source);
    // Mount points match as plain prefixes, so this driver is asked for the remainder "/x" and has
    // to refuse it itself.
    EXPECT_EQ(readAll("/mem/blob/x"), openFailed);

    FileHandle const file("/mem/blob");
    EXPECT_THAT(file->getPath(), testing::MatchesRegex("in-memory-file-at-[0-9a-f]{8}-size-200000"));
    support::RecordingHandler handler;
    char bytes[4];
    Request* const request = file->readAsync(0, 4, bytes, &handler);
    request->start();
    // All four calls are there as soon as start() returns, so the request can be removed without
    // waiting.
    EXPECT_THAT(handler.calls, ElementsAre("start", "0", "4", "complete"));
    request->remove();
}

TEST_F(Drivers, ARemapForwardsAndRefusesItsOwnEcho) {
    // "/t/a" is forwarded as "/t2/a", which again begins with "/t". The remap is then asked for
    // "2/a" and must refuse, or it would forward its own question for ever; the folder answers
    // instead. "/t/b" becomes "/t2/b", which does not exist, so the search goes on to the plain
    // file.
    folder.write("t2/a", "remapped");
    folder.write("t/b", "plain");
    remap::createRemapDriver(driver, "/t2");
    mountAt("/t");
    EXPECT_EQ(readAll("/t/a"), "remapped");
    EXPECT_EQ(readAll("/t/b"), "plain");

    // With a driver given, the remap asks that one directly. The open count of 0 below shows that
    // closing is passed on as well.
    remap::createRemapDriver(driver, "t2", folder.driver());
    mountAt("/direct");
    EXPECT_EQ(readAll("/direct/a"), "remapped");
    EXPECT_EQ(folder.driver()->getOpenFileCount(), 0u);
}

TEST_F(Drivers, AMultiMountTakesTheFirstMemberThatHasTheFile) {
    MountedFolder const cache("/cache");
    cache.write("both", "cache");
    folder.write("both", "data");
    folder.write("one", "data");
    // The order of the arguments is the order of the search, and a null member is passed over.
    multimount::createMultiMountDriver<3>(driver, DriverPtr(), cache.driver(), folder.driver());
    mountAt("/all");
    EXPECT_EQ(readAll("/all/both"), "cache");
    EXPECT_EQ(readAll("/all/one"), "data");
    EXPECT_EQ(readAll("/all/none"), openFailed);
}

TEST_F(Drivers, SyncCompletionServesManyThreadsThroughOneSlot) {
    MountedFolder const narrow("/narrow", 1);
    narrow.write("a.bin", source);
    synccompletion::createSyncCompletionDriver(driver, 4, "/narrow", 4096);
    mountAt("/sync");
    {
        // The threads are joined at the end of this block, before the log capture begins. Four
        // readers share a folder that was mounted with a 1, and their ranges stay within the
        // buffer of 4096 bytes.
        std::vector<std::jthread> readers;
        for (int i = 0; i < 4; ++i) {
            readers.emplace_back([&] { expectRandomRanges("/sync/a.bin", source, 4096); });
        }
    }
    LogCapture log;
    EXPECT_EQ(readRange(FileHandle("/sync/a.bin"), 0, 4097), readFailed);
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "Request too big to fit in the SyncCompletion buffer."));
}

TEST_F(Drivers, SyncCompletionGoesOnAfterAFailedInnerReadWithoutBeingPumped) {
    auto const inner = cstl::makeRef<support::ManualDriver>();
    Manager::instance()->mount(inner, "/inner");
    synccompletion::createSyncCompletionDriver(driver, 2, "/inner", 8);
    mountAt("/sync");

    FileHandle const file("/sync/a");
    char bytes[4] = {};
    Request* const first = file->readAsync(0, 3, bytes, nullptr);
    // Both requests share `bytes`, so "567" can only come from this one: the manual driver's
    // content has the digit of the offset at offsets 5 to 7.
    Request* const second = file->readAsync(5, 3, bytes, nullptr);
    first->start();
    second->start();
    inner->failsReads = true;
    ASSERT_TRUE(inner->serveNext());
    inner->failsReads = false;
    // Nothing but serveNext() runs between the two reads. The second inner read must therefore be
    // waiting already, although the first one failed.
    ASSERT_TRUE(inner->serveNext());

    EXPECT_EQ(first->getState(), Request::State::Failed);
    EXPECT_EQ(second->getState(), Request::State::Done);
    EXPECT_STREQ(bytes, "567");
    first->remove();
    second->remove();
}

} // namespace

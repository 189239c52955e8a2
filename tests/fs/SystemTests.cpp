/*
 * Checks how the static System functions pass a path to the drives added to it, and what they
 * answer when no drive can serve it. Drives are asked in the order they were added, and both a
 * drive's name and its capabilities decide which one gets an operation; mounted files are reached
 * through the async layer. Paths may use backslashes or slashes. The tests set up files directly
 * in the memory drives, call System, and compare codes and contents, as the error code tells an
 * unknown path from a drive that lacks the ability. The last tests call the async drive itself,
 * for whole-file reads and background loads.
 */
#include "fs/DrivePack.h"
#include "fs/FileStreamMem.h"
#include "fs/System.h"
#include "fs/async/Manager.h"
#include "mem/Malloc.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/files/ManualDriver.h"
#include "tests/support/files/MemoryDrive.h"
#include "tests/support/files/MountedFolder.h"

#include <gmock/gmock.h>

namespace {

using namespace fs;
using support::MemoryDrive;
using testing::Return;

// Gives "<null>" for a stream that failed to open, so a failure shows up as a text mismatch. At
// most 63 characters are read.
std::string readAndClose(FILE_STREAM* opened) {
    Closing<FILE_STREAM> const stream(opened);
    char text[64] = "<null>";
    if (stream) {
        stream->ReadString(text, sizeof(text), 0);
    }
    return text;
}

FILE_STREAM* open(char const* path, int access) {
    return System::OpenFile(path, access, OPEN_FILE_SHARE_READ, OPEN_FILE_OPENALWAYS);
}

// Run once with nothing set up and once with a system and a mounted file "a", to show that the
// plain system ignores both. The calls joined by || are all made only as long as each one fails.
void expectEveryPathOperationToFail() {
    uint64_t size = 0;
    for (ErrorCode const code :
         {System::IsFileExist("a"), System::GetFileSize("a", &size), System::DelFile("a"),
          System::MakeDir("a"), System::MakeDirRecursive("a/b"), System::DeleteDir("a"),
          System::Rename("a", "b"), System::IsFileExist(nullptr)}) {
        EXPECT_EQ(code, 28u);
    }
    EXPECT_EQ(System::FormatDrive("a"), 3u);
    EXPECT_FALSE(System::FindDrive("a") || open("a", OPEN_FILE_READ) || System::OpenFileReadMem("a") ||
                 System::FindFile("*") || System::CacheFile("a") ||
                 System::ReadFileToMemory("a", nullptr, 0, &size));
}

TEST(PlainSystem, FailsEveryPathOperationEvenForMountedFiles) {
    expectEveryPathOperationToFail();
    support::MountedFolder const folder;
    folder.write("a", "text");
    // Create reports success although the mounted folder has already brought a system into being.
    ASSERT_TRUE(System::exists() && System::Create(1));
    expectEveryPathOperationToFail();
}

class Drives : public testing::Test {
protected:
    // Comes before the drives because members are initialised in order, and AddDrive needs the
    // system to exist.
    support::ExpandingFileSystem fileSystem;
    support::MountedFolder folder;
    // Both memory drives claim paths that start with "m:/", and this one is asked first. The
    // system holds the drives; the fixture only keeps references to reach their contents.
    MemoryDrive& first = *System::AddDrive<MemoryDrive>("m:/");
    MemoryDrive& second = *System::AddDrive<MemoryDrive>("m:");
    Non_Block_Async_Drive& asyncDrive = *System::AddDrive<Non_Block_Async_Drive>();
    // Starts at a value that no file here has, so a size that was never written is noticed.
    uint64_t size = 99;
};

TEST_F(Drives, QueriesTryEveryDriveAndThenTheMountTable) {
    second.files["m:/a"] = "abc";
    folder.write("mounted", "12345");
    // FindDrive goes by the name alone: the first drive is returned although only the second has
    // the file. A mounted file belongs to no drive, so it gives null, yet the queries below still
    // find it.
    EXPECT_EQ(System::FindDrive("m:/a"), &first);
    EXPECT_EQ(System::FindDrive("mounted"), nullptr);
    EXPECT_EQ(System::IsFileExist("m:\\a"), FS_ERROR_NONE);
    EXPECT_EQ(System::IsFileExist("m:/b"), FS_ERROR_FUNCTION);
    EXPECT_EQ(System::GetFileSize("m:/a", &size), FS_ERROR_NONE);
    EXPECT_EQ(size, 3u);
    EXPECT_EQ(System::GetFileSize("mounted", &size), FS_ERROR_NONE);
    EXPECT_EQ(size, 5u);
    EXPECT_EQ(System::IsFileExist(std::string(256, 'x').c_str()), FS_ERROR_INSUFFICIENT_BUFFER);
}

TEST_F(Drives, OperationsGoToTheFirstCapableDrive) {
    // Leaves the first drive able only to open streams for reading. Saving, renaming and deleting
    // therefore pass on to the second drive, while reading the same path still gives "first".
    first.capabilities = DRIVE::CanOpenStreams;
    first.files["m:/a"] = "first";
    FILE_STREAM_MEM_WRITE written(8);
    written.Write("second", 6);
    EXPECT_EQ(written.SaveToFile("m:/a"), 6u);
    EXPECT_EQ(second.files["m:/a"], "second");
    EXPECT_EQ(readAndClose(open("m:/a", OPEN_FILE_READ)), "first");
    EXPECT_EQ(readAndClose(System::OpenFileReadMem("m:\\a")), "first");

    // Refused because the new name does not belong to the drive that holds the file.
    EXPECT_EQ(System::Rename("m:/a", "elsewhere"), FS_ERROR_UNSUPPORTED);
    EXPECT_EQ(System::Rename("m:/a", "m:/b"), FS_ERROR_NONE);
    EXPECT_EQ(System::DelFile("m:/b"), FS_ERROR_NONE);
    EXPECT_TRUE(second.files.empty());

    // A drive claims these paths but none can do the work, which gives "unsupported". For "x" no
    // drive claims the path, which gives a "not found" code instead.
    EXPECT_EQ(System::FormatDrive("m:/"), FS_ERROR_UNSUPPORTED);
    EXPECT_EQ(System::PrefetchFile("m:/a"), FS_ERROR_UNSUPPORTED);
    EXPECT_EQ(System::DelFile("x"), FS_ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(System::DeleteDir("x"), FS_ERROR_PATH_NOT_FOUND);
}

// Replaces the operations that MemoryDrive cannot show a result for with mocks, and keeps its name
// matching and capabilities.
struct Device : MemoryDrive {
    using MemoryDrive::MemoryDrive;
    MOCK_METHOD(ErrorCode, IsDirExist, (char const*), (override));
    MOCK_METHOD(ErrorCode, SetAttributes, (char const*, uint32_t), (override));
    MOCK_METHOD(ErrorCode, GetFileLocation, (char const*, uint32_t*), (override));
    MOCK_METHOD(ErrorCode, PrefetchFile, (char const*), (override));
    MOCK_METHOD(ErrorCode, EvictFile, (char const*), (override));
    MOCK_METHOD(ErrorCode, VerifyFile, (char const*), (override));
    MOCK_METHOD(ErrorCode, GetTotalDiskSpace, (uint32_t*, uint32_t*, uint32_t*), (override));
    MOCK_METHOD(ErrorCode, GetFreeDiskSpace, (uint32_t*, uint32_t*, uint32_t*), (override));
};

TEST_F(Drives, WhatFewDevicesCanDoReachesTheOneThatServesThePath) {
    Device& device = *System::AddDrive<Device>("d:");
    auto const path = testing::StrEq("d:/a");
    uint32_t numbers[3] = {7, 7, 7};
    // Each call returns a different code, so a matching result proves that it came unchanged from
    // this device and not from a default. The matcher expects a slash although the calls use a
    // backslash.
    EXPECT_CALL(device, IsDirExist(path)).WillOnce(Return(FS_ERROR_DIRECTORY));
    EXPECT_CALL(device, SetAttributes(path, 5)).WillOnce(Return(FS_ERROR_WRITE_PROTECT));
    EXPECT_CALL(device, GetFileLocation(path, numbers)).WillOnce(Return(FS_ERROR_DEVICE_FAIL));
    EXPECT_CALL(device, GetTotalDiskSpace(numbers, numbers + 1, numbers + 2))
        .WillOnce(Return(FS_ERROR_NOT_MOUNT));
    EXPECT_CALL(device, GetFreeDiskSpace(numbers, numbers + 1, numbers + 2))
        .WillOnce(Return(FS_ERROR_UNFORMATTED));
    EXPECT_EQ(System::IsDirExist("d:\\a"), FS_ERROR_DIRECTORY);
    EXPECT_EQ(System::SetAttributes("d:\\a", 5), FS_ERROR_WRITE_PROTECT);
    EXPECT_EQ(System::GetFileLocation("d:\\a", numbers), FS_ERROR_DEVICE_FAIL);
    EXPECT_EQ(System::GetTotalDiskSpace("d:", numbers, numbers + 1, numbers + 2), FS_ERROR_NOT_MOUNT);
    EXPECT_EQ(System::GetFreeDiskSpace("d:", numbers, numbers + 1, numbers + 2), FS_ERROR_UNFORMATTED);

    // Without an action or a count, each expectation stands for exactly one call that returns
    // zero. A call that reached the device without the capability, or for "x", would break that
    // count.
    EXPECT_CALL(device, PrefetchFile(path));
    EXPECT_CALL(device, EvictFile(path));
    EXPECT_CALL(device, VerifyFile(path));
    for (auto const& [capability, operation] : {std::pair(DRIVE::CanPrefetch, &System::PrefetchFile),
                                                {DRIVE::CanEvict, &System::EvictFile},
                                                {DRIVE::CanVerify, &System::VerifyFile}}) {
        // Every capability except the one needed, to show that no other one is accepted in its
        // place.
        device.capabilities = ~capability;
        EXPECT_EQ(operation("d:\\a"), FS_ERROR_UNSUPPORTED);
        device.capabilities = capability;
        EXPECT_EQ(operation("d:\\a"), FS_ERROR_NONE);
        EXPECT_EQ(operation("x"), FS_ERROR_PATH_NOT_FOUND);
    }

    EXPECT_EQ(System::IsDirExist("x"), FS_ERROR_FUNCTION);
    EXPECT_EQ(System::SetAttributes("x", 5), FS_ERROR_FUNCTION);
    EXPECT_EQ(System::GetFileLocation("x", numbers), FS_ERROR_PATH_NOT_FOUND);
    // The output was 7 before, so a failed lookup clears it.
    EXPECT_EQ(numbers[0], 0u);
    EXPECT_EQ(System::GetTotalDiskSpace("x", numbers, numbers, numbers), FS_ERROR_PATH_NOT_FOUND);
    EXPECT_EQ(System::GetFreeDiskSpace(nullptr, numbers, numbers, numbers), FS_ERROR_PATH_NOT_FOUND);
}

TEST_F(Drives, MakeDirRecursiveMakesWhatIsMissing) {
    first.folders = {"m:/a"};
    first.files["m:/file"] = "";
    // "m:/a" exists, so only "m:/a/b" and then "m:/a/b/c" are made. An existing folder counts as
    // success, a file of that name does not, and "m:/x/y" fails because no folder on its way
    // exists.
    EXPECT_EQ(System::MakeDirRecursive("m:/a/b/c"), FS_ERROR_NONE);
    EXPECT_THAT(first.folders, testing::ElementsAre("m:/a", "m:/a/b", "m:/a/b/c"));
    EXPECT_EQ(System::MakeDirRecursive("m:/a/b"), FS_ERROR_NONE);
    EXPECT_EQ(System::MakeDirRecursive("m:/file"), FS_ERROR_FILE_EXIST);
    EXPECT_EQ(System::MakeDirRecursive("m:/x/y"), FS_ERROR_PATH_NOT_FOUND);
}

TEST_F(Drives, TheCacheHoldsOneFileUntilItIsOpenedForWriting) {
    first.files = {{"m:/a", "cached"}, {"m:/b", "other"}};
    EXPECT_TRUE(System::CacheFile("m:\\a"));
    // Succeeds because the name matches the cached file when case is ignored; "m:/b" is refused
    // while that file is held.
    EXPECT_TRUE(System::CacheFile("m:/A"));
    EXPECT_FALSE(System::CacheFile("m:/b"));
    // Changing the drive's copy tells the two sources apart: later reads must still give "cached".
    first.files["m:/a"] = "changed";
    EXPECT_EQ(readAndClose(System::OpenFileReadMem("m:\\a")), "cached");

    char part[4] = {};
    // With a buffer, the first 3 of 6 bytes are copied and the buffer itself is returned. With
    // null and size 0, the whole file comes in new memory, which the caller must release with
    // ovsFreeAlign.
    EXPECT_EQ(System::ReadFileToMemory("m:/a", part, 3, &size), part);
    EXPECT_STREQ(part, "cac");
    EXPECT_EQ(size, 3u);
    ovsFreeAlign(asyncDrive.ReadFileToMemory("m:/a", nullptr, 0, &size));
    EXPECT_EQ(size, 6u);

    // Opened before the write so that it refers to the cached bytes. Opening for writing drops the
    // cache, hence the failing UncacheFile, but the reader can still read to the end.
    FILE_STREAM* const reader = open("m:/a", OPEN_FILE_READ);
    open("m:/a", OPEN_FILE_WRITE)->Close();
    EXPECT_FALSE(System::UncacheFile("m:/a"));
    EXPECT_EQ(readAndClose(reader), "cached");
}

TEST_F(Drives, APackClaimsPathsByItsNameInAnyCase) {
    struct Pack final : DRIVE_PACK {
        using DRIVE_PACK::DRIVE_PACK;
        char const* GetName() override { return packName().c_str(); }
        uint64_t GetAlignedSize(uint64_t size) override { return size; }
        ErrorCode SendCommand(int) override { return FS_ERROR_NONE; }
        ErrorCode SetAttributes(char const*, uint32_t) override { return FS_ERROR_NONE; }
        void* ReadFileToMemory(char const*, void*, uint64_t, uint64_t*) override { return nullptr; }
    };
    DRIVE* const pack = System::AddDrive<Pack>("pack:");
    EXPECT_EQ(System::FindDrive("PACK:/a"), pack);
    // The colon is part of the name, so "pack" alone is not claimed.
    EXPECT_EQ(System::FindDrive("pack"), nullptr);
    EXPECT_EQ(System::DelFile("pack:/a"), FS_ERROR_FILE_NOT_FOUND);
}

TEST_F(Drives, TheAsyncDriveReadsWholeFilesOrAnswersNull) {
    folder.write("a", "12345");
    folder.write("empty", "");
    char bytes[6] = {};
    EXPECT_EQ(asyncDrive.GetFileSize("a", &size), FS_ERROR_NONE);
    EXPECT_EQ(size, 5u);
    EXPECT_EQ(asyncDrive.GetFileSize("none", &size), FS_ERROR_FILE_NOT_FOUND);
    // Sizes round up to a multiple of 16: 16 stays 16 and 17 becomes 32.
    EXPECT_EQ(asyncDrive.GetAlignedSize(16) + asyncDrive.GetAlignedSize(17), 48u);
    // The file has 5 bytes and the buffer 4, so the read is refused instead of cut short.
    EXPECT_EQ(asyncDrive.ReadFileToMemory("a", bytes, 4, &size), nullptr);
    EXPECT_EQ(asyncDrive.ReadFileToMemory("empty", bytes, 5, &size), bytes);
    EXPECT_EQ(asyncDrive.ReadFileToMemory("a", bytes, 5, &size), bytes);
    EXPECT_STREQ(bytes, "12345");

    auto const broken = cstl::makeRef<support::ManualDriver>();
    // Reads fail inside start(), so the blocking read below ends without anyone calling serveNext.
    broken->servesAtOnce = broken->failsReads = true;
    async::Manager::instance()->mount(broken, "/broken");
    EXPECT_EQ(asyncDrive.ReadFileToMemory("broken", nullptr, 0, &size), nullptr);
    EXPECT_EQ(size, 0u);
}

TEST_F(Drives, BackgroundLoadsEndWithTheirOutcome) {
    // A drive has four loaders. These three and the one below use them up, so the fifth request
    // gives null.
    for (int i = 0; i < 3; ++i) {
        asyncDrive.AllocNonBlock(0);
    }
    NON_BLOCK& loader = *asyncDrive.AllocNonBlock(0);
    EXPECT_EQ(asyncDrive.AllocNonBlock(0), nullptr);

    folder.write("a", "12345");
    folder.write("empty", "");
    char bytes[6] = {};
    uint32_t done = 0;
    EXPECT_EQ(loader.LoadFileNonBlock("none", bytes, 3), FS_ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(loader.LoadFileNonBlock("a", nullptr, 3), FS_ERROR_BAD_ARGUMENTS);
    EXPECT_EQ(loader.LoadFileNonBlock("a", bytes, 3), FS_ERROR_IN_PROGRESS);
    // The folder's reads finish in the background, so completion has to be waited for. The empty
    // file below needs no wait, as there is nothing to read.
    ASSERT_TRUE(support::waitUntil([&] { return loader.IsNonBlockComplete(&done) == FS_ERROR_NONE; }));
    EXPECT_STREQ(bytes, "123");
    EXPECT_EQ(done, 3u);
    loader.LoadFileNonBlock("empty", bytes, 3);
    EXPECT_EQ(loader.IsNonBlockComplete(nullptr), FS_ERROR_NONE);

    // This driver has one slot, which the load below keeps until serveNext is called.
    auto const slow = cstl::makeRef<support::ManualDriver>("0123", 1);
    async::Manager::instance()->mount(slow, "/slow");
    loader.LoadFileNonBlock("slow", bytes, 3);
    EXPECT_EQ(loader.IsNonBlockComplete(nullptr), FS_ERROR_IN_PROGRESS);
    // A second drive is needed because the first has no loader left. Its load fails at once, as
    // the only slot is taken.
    Non_Block_Async_Drive otherDrive;
    EXPECT_EQ(otherDrive.AllocNonBlock(0)->LoadFileNonBlock("slow", bytes, 3), FS_ERROR_READ_FAULT);
    slow->failsReads = true;
    slow->serveNext();
    EXPECT_EQ(loader.IsNonBlockComplete(nullptr), FS_ERROR_READ_FAULT);
    EXPECT_EQ(loader.CancelNonBlock(), FS_ERROR_NONE);
    // After the cancel there is no load to report on, so the earlier read fault is gone as well.
    EXPECT_EQ(loader.IsNonBlockComplete(nullptr), FS_ERROR_GENERAL);
}

} // namespace

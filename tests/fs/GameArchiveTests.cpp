/*
 * Checks the game archive drivers, one that reads whole pieces in place and one that reads any
 * range, against archives from the builder and against tables written word by word. The fixture's
 * mount() puts an archive behind a driver at "/pack", and the tests then read through the Manager,
 * count the reads that reach the backing driver and look at the captured log. Codecs are tested
 * alone, and the last test feeds damaged archives to both drivers.
 */
#include "cstl/ByteWriter.h"
#include "fs/async/Manager.h"
#include "fs/async/gamearchive/GameArchiveInplaceDriver.h"
#include "fs/async/gamearchive/GameArchiveRandomAccessDriver.h"
#include "fs/async/memory/DriverMemoryFile.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/files/FileChecks.h"
#include "tests/support/files/ManualDriver.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tools/builder/archive/GameArchive.h"

#include <gmock/gmock.h>

namespace {

using namespace fs::async;
using namespace fs::async::gamearchive;
using namespace support;
using namespace std::string_literals;
using testing::ElementsAre;

using Factory = decltype(&createGameArchiveInplaceDriver);
constexpr Factory inPlace = createGameArchiveInplaceDriver;
constexpr Factory randomAccess = createGameArchiveRandomAccessDriver;

/// An archive made without the builder, as words that a test may change. It holds "B" ("ABBBxy", in two
/// pieces) and the folder "a" with the empty file "e".
struct HandMadeArchive {
    // Nine header words make 36 bytes, and the table's 192 bytes end at 228, the base of the data.
    // A reference has a section number in its top byte and an offset below it. Section 0 begins at
    // table offset 8, which is word 11, so the 96 in "B" leads to byte 44 + 96 = 140, word 35.
    // Section 1 begins at word 55 with the names, and 0x01000006 is the key byte 0x20 behind them.
    // A piece record has unpacker and stored size, unpacked offset and data offset; the last
    // record closes the list with the file's size, 6.
    std::vector<std::byte> bytes() const {
        std::vector<std::byte> file;
        cstl::ByteWriter writer(file);
        for (uint32_t const word : words) {
            writer.write(word);
        }
        // Must run before the pieces are added, because it covers everything behind the header
        // that is in `file` by now, and the pieces are not part of the table.
        applyTableKeystream(std::span(file).subspan(36));
        // Both pieces are combined with the key 0x20 and then inverted.
        for (uint8_t const byte : {0x41, 0xC3, 0x42, 0x00, 0x78, 0x79, 0x00, 0x00}) {
            // The reader takes the steps in the order of the table, first inverting and then
            // applying the key, so they are undone here in reverse: 0x41 becomes 0x61 and then
            // 0x9E. The zeros fill each piece up to the block size of 4.
            writer.write<uint8_t>(~(byte ^ 0x20));
        }
        return file;
    }

    // clang-format off
    std::vector<uint32_t> words = {
        /*  0 header */ 0x41477A71, 5, 0, 0, /* unpacked */ 4, /* block */ 4, /* table */ 192, /* base */ 228, 3,
        /*  9 sections */ 8, 184,
        /* 11 root */ 0, 2, 24, 0, 0, 0,
        /* 17 "B" */ 0x01000000, 0, 0, 3, 96, 144,
        /* 23 "a" */ 0x01000002, 1, 72, 0, 0, 0,
        /* 29 "e" */ 0x01000004, 0, 0, 1, 132, 0,
        /* 35 pieces of "B" */ 0x10000003, 0, 0,   2, 4, 4,   0, 6, 0,
        /* 44 those of "e" */ 0, 0, 0,
        /* 47 steps */ 160, 0, 0, 0,   0, 1, 0x01000006, 3,
        /* 55 names and key */ 0x00610042, 0x21200065};
    // clang-format on
};

class GameArchives : public testing::Test {
protected:
    /// Mounts at "/pack" the archive that `backing` has.
    void mount(Factory create, DriverPtr const& backing, uint32_t nameMode = IgnoreCase) {
        // The old "/pack" has to go first, since of two equal mount points the older one is asked
        // first. The backing is mounted only while the driver is created; later reads must work
        // through the archive file that the driver opened then.
        Manager& manager = *Manager::instance();
        manager.unmount("/pack");
        manager.mount(backing, "/test.ga");
        DriverPtr driver;
        create(driver, 4, "/test.ga", nameMode);
        manager.unmount("/test.ga");
        manager.mount(driver, "/pack");
    }

    cstl::RefPtr<support::ManualDriver> mount(Factory create, cstl::Bytes archive,
                                              uint32_t nameMode = IgnoreCase) {
        // The 1 allows a single request at a time. The backing is returned so that a test can
        // count its reads or make them fail.
        auto const backing = cstl::makeRef<support::ManualDriver>(std::string(cstl::asText(archive)), 1);
        backing->servesAtOnce = true;
        mount(create, backing, nameMode);
        return backing;
    }

    /// "f" and "g" hold `source` and its reverse, in pieces of 100 bytes.
    std::vector<std::byte> twoFiles() const {
        // The 450 bytes make five pieces, the last with only 50 bytes.
        builder::GameArchive archive(100, 16);
        archive.add("f", cstl::asBytes(source));
        archive.add("g", cstl::asBytes(std::string(source.rbegin(), source.rend())));
        return archive.build();
    }

    std::vector<std::string> callsOfRead(uint32_t offset, uint32_t size) {
        FileHandle const file("/pack/f");
        support::RecordingHandler handler;
        std::string bytes(size, '?');
        Request* const request = file->readAsync(offset, size, bytes.data(), &handler);
        request->start();
        request->remove();
        EXPECT_EQ(bytes, source.substr(offset, size));
        return handler.calls;
    }

    MountedFolder folder;
    LogCapture log;
    std::string const source = sampleBytes(450);
};

TEST(ArchiveCodecs, UnpackExactlyThePieceOrFail) {
    struct Case {
        Packing packing;
        std::string stored;
        std::string piece;
        bool isSound = true;
    };
    // The size of `piece` tells the unpacker how much to produce. In Runs, C3 42 gives three times
    // 42, while C0 stands for itself. In the match formats the first byte is the escape, and an
    // escape followed by 0 gives the escape itself. FF 02 02 00 copies 2 bytes from 2 back, which
    // turns "ab" into "abab". A variable length has seven bits a byte, so 81 02 is 128 + 2 = 130;
    // a fourth byte is the last and is added whole, so 80 80 81 81 is 128 + 129 = 257.
    Case const cases[] = {
        {Runs, "\x41\xC3\x42\xC0\xC1\xFE", "ABBB\xC0\xFE"},
        {FixedMatches, "\xFF\x61\x62\xFF\x02\x02\x00"s, "abab"},
        {FixedMatches, "\xFF\xFF\x00"s, "\xFF"},
        {VariableMatches, "!a!\x81\x02\x01!\x00"s, std::string(131, 'a') + "!"},
        {VariableMatches, "!a!\x80\x80\x81\x81\x01", std::string(1 + 128 + 129, 'a')},
        {Stored, "abc", "ab", false},
        {Runs, "\xC3\x42", "BB", false},
        {Runs, "\xC3\x42", "BBBB", false},
        {Runs, "a\xC1", "a?", false},
        {FixedMatches, "!a!\x02\x02\x00"s, "a??", false},
        {FixedMatches, "!a!\x02\x00\x00"s, "a??", false},
        {FixedMatches, "!a!\x03\x01\x00"s, "aaa", false},
        {FixedMatches, "!a!\x02\x01", "aaa", false},
        {VariableMatches, "!a!", "a!", false},
        {VariableMatches, "!abc", "ab", false},
        {VariableMatches, "", "a", false},
    };
    for (Case const& test : cases) {
        SCOPED_TRACE(testing::PrintToString(test.stored));
        std::vector<uint8_t> const stored(test.stored.begin(), test.stored.end());
        std::vector<uint8_t> out(test.piece.size());
        ASSERT_EQ(unpackers[test.packing](out, stored), test.isSound);
        // A refused piece may leave anything in `out`, so the question marks in the cases count
        // only for their length.
        EXPECT_TRUE(!test.isSound || std::string(out.begin(), out.end()) == test.piece);
    }
}

TEST(ArchiveCodecs, ScramblersAndTheKeystreamKeepTheirStoredForm) {
    std::vector<uint8_t> const key = {0x10, 0x20};
    // The results for 1, 2, 3 in the order of the decryptors: inverted, swapped in pairs with the
    // odd last byte left alone, reversed, and combined with the key. The key starts again when it
    // runs out, so the third byte is 3 ^ 0x10 = 0x13.
    std::vector<uint8_t> const expected[] = {{0xFE, 0xFD, 0xFC}, {2, 1, 3}, {3, 2, 1}, {0x11, 0x22, 0x13}};
    for (size_t method = 0; method < decryptors.size(); ++method) {
        std::vector<uint8_t> data = {1, 2, 3};
        decryptors[method](data, key);
        EXPECT_EQ(data, expected[method]);
    }
    uint32_t table = 0;
    applyTableKeystream(std::as_writable_bytes(std::span(&table, 1)));
    EXPECT_EQ(table, 0xC704AD7Bu);
}

TEST_F(GameArchives, EveryUnpackerAndScramblerGivesTheSourceBack) {
    std::vector<builder::GameArchive::Scramble> const scrambles[] = {
        {},          {{Invert}},        {{SwapPairs}},
        {{Reverse}}, {{XorKey, "key"}}, {{XorKey, "12345"}, {SwapPairs}, {Reverse}}};
    // 70001 bytes in pieces of 30001 leave a last piece of 9999, so the pieces have odd lengths,
    // also for the swapping of pairs.
    std::string const large = sampleBytes(70001);
    builder::GameArchive archive(30001);
    std::vector<std::string> names;
    for (Packing const packing : {Stored, Runs, VariableMatches, FixedMatches}) {
        for (auto const& steps : scrambles) {
            names.push_back(std::to_string(packing) + "/" + std::to_string(names.size()));
            archive.add(names.back(), cstl::asBytes(large), {packing, steps});
        }
    }
    folder.write("all.ga", archive.build());

    DriverPtr driver;
    inPlace(driver, 2, "all.ga", MatchCase);
    Manager::instance()->mount(driver, "/whole");
    randomAccess(driver, 2, "all.ga", MatchCase);
    Manager::instance()->mount(driver, "/any");
    for (std::string const& name : names) {
        // Keeps a second reader busy on the same random access driver. It is joined at the end of
        // each round, before `names` and `large` can go.
        std::jthread const other([&] { expectRandomRanges(("/any/" + names.back()).c_str(), large, 100); });
        EXPECT_TRUE(readAll(("/whole/" + name).c_str()) == large) << name;
        expectRandomRanges(("/any/" + name).c_str(), large);
    }
    EXPECT_EQ(log.text(), "");
}

TEST_F(GameArchives, AHandMadeArchiveOpensInBothNameModes) {
    mount(inPlace, HandMadeArchive().bytes(), MatchCase);
    EXPECT_EQ(readAll("/pack/B"), "ABBBxy");
    // "/pack" is a plain prefix, so the driver gets "a/e" here and "/a/e" for "/pack/a/e", and has
    // to take both.
    EXPECT_EQ(readAll("/packa/e"), "");
    for (char const* path : {"/pack/b", "/pack/a", "/pack/a/", "/pack", "/pack/B/x", "/pack/z"}) {
        EXPECT_EQ(readAll(path), openFailed) << path;
    }
    mount(randomAccess, HandMadeArchive().bytes(), IgnoreCase);
    EXPECT_EQ(readAll("/pack/b"), "ABBBxy");
    EXPECT_EQ(readAll("/pack/A/E"), "");

    HandMadeArchive unavailable;
    // Word 42 is the unpacked size of "B". This value makes only that file unavailable and leaves
    // the table valid, whereas a 3 in the same place makes the table corrupt.
    unavailable.words[42] = 0xFFFFFFFF;
    mount(randomAccess, unavailable.bytes());
    EXPECT_EQ(readAll("/pack/b"), openFailed);
    EXPECT_EQ(readAll("/pack/a/e"), "");
}

TEST_F(GameArchives, ABadHeaderOrTableIsRefusedAtOnce) {
    struct Case {
        char const* what;
        size_t word;
        uint32_t value;
        std::string message = "corrupt archive file table: ";
    };
    // Each case changes one word of the archive above. Some values are chosen to wrap in 32 bits:
    // 0x0AAAAAAB children of 24 bytes and 0x15555556 pieces of 12 bytes both come to 8, so a check
    // after the multiplication would let them pass. Others miss narrowly: a root at 180 begins
    // inside the table of 192 bytes but its 24 bytes do not fit, and a key of 3 bytes at offset 6
    // passes the end by one.
    Case const cases[] = {
        {"signature", 0, 0x41477A72, "invalid archive signature: "},
        {"version", 1, 4, "unsupported archive version: "},
        {"table size", 6, 0xFFFFFFF0, "failed to read archive file table: "},
        {"piece longer than the maximum", 4, 3},
        {"block size", 5, 0},
        {"data beyond the file", 7, 0xFFFFFFFF},
        {"piece larger than the maximum", 8, 2},
        {"root outside", 9, 180},
        {"child count", 12, 0x0AAAAAAB},
        {"section index", 17, 0xFF000000},
        {"null name", 17, 0},
        {"unterminated name", 17, 0x01000006},
        {"entry count", 20, 0x15555556},
        {"folder inside itself", 25, 48},
        {"unpacker", 35, 0x40000003},
        {"first piece not at 0", 36, 1},
        {"offsets out of order", 42, 3},
        {"cycle of steps", 51, 144},
        {"key length", 52, 0},
        {"key outside", 52, 3},
        {"method", 54, 4},
    };
    for (Case const& test : cases) {
        HandMadeArchive archive;
        archive.words[test.word] = test.value;
        log.clear();
        mount(randomAccess, archive.bytes());
        // Exactly one message is expected, so loading has to stop at the first fault. The driver
        // still exists and is mounted, but opens nothing.
        EXPECT_THAT(log.texts(), ElementsAre(test.message + "/test.ga")) << test.what;
        EXPECT_EQ(readAll("/pack/a/e"), openFailed) << test.what;
    }

    DriverPtr driver;
    inPlace(driver, 1, "none.ga", IgnoreCase);
    EXPECT_TRUE(driver && log.contains(ovs::MSG_ERROR, "failed to open archive file: none.ga"));
}

/// Empty files that share all that the table says about them.
struct SharingArchive {
    // The offsets count from the start of the table, because section 1 is given the offset 0. With
    // the defaults the single file record ends at 56, the step at 72, the two piece records at 96
    // and the name at 98.
    std::vector<std::byte> bytes() const {
        uint32_t const recordsEnd = 32 + 24 * fileCount;
        uint32_t const stepsEnd = recordsEnd + 16 * stepCount;
        uint32_t const piecesEnd = stepsEnd + 12 * (pieceCount + 1);
        uint32_t const tableSize = piecesEnd + nameLength + 1;
        std::vector<std::byte> file;
        cstl::ByteWriter writer(file);
        auto const write = [&](std::initializer_list<uint32_t> words) {
            for (uint32_t const word : words) {
                writer.write(word);
            }
        };
        write({0x41477A71, 5, 0, 0, 0, 1, tableSize, 36 + tableSize, 0});
        write({8, 0, /* root */ 0, fileCount, pointer | 32, 0, 0, 0});
        for (uint32_t i = 0; i < fileCount; ++i) {
            // A file costs only 24 bytes here, yet it refers to the same name, steps and pieces as
            // the others, so the work of checking them one by one grows far faster than the table.
            write({pointer | piecesEnd, 0, 0, pieceCount + 1, pointer | stepsEnd, pointer | recordsEnd});
        }
        for (uint32_t i = 1; i <= stepCount; ++i) {
            // Links step i to the one behind it; the last gets 0, which ends the chain.
            write({i < stepCount ? pointer | (recordsEnd + 16 * i) : 0, 0, 0, 0});
        }
        writer.writeZeros(12 * (pieceCount + 1)).writeCString(std::string(nameLength, 'n'));
        applyTableKeystream(std::span(file).subspan(36));
        return file;
    }

    static constexpr uint32_t pointer = 1 << 24;
    uint32_t fileCount = 1;
    uint32_t nameLength = 1;
    uint32_t stepCount = 1;
    uint32_t pieceCount = 1;
};

TEST_F(GameArchives, ATableThatWouldTakeForEverIsRefused) {
    mount(randomAccess, SharingArchive{.fileCount = 40, .nameLength = 259, .stepCount = 100}.bytes());
    EXPECT_EQ(log.text(), "");
    // The first two cases go one beyond the 259 characters and 100 steps accepted above. The third
    // stays small, about 74 KB, but asks for 2100 * 2001 piece records, over four million, to be
    // checked.
    SharingArchive const cases[] = {
        {.nameLength = 260}, {.stepCount = 101}, {.fileCount = 2100, .pieceCount = 2000}};
    for (SharingArchive const& archive : cases) {
        log.clear();
        mount(randomAccess, archive.bytes());
        EXPECT_THAT(log.texts(), ElementsAre("corrupt archive file table: /test.ga"));
    }
}

TEST_F(GameArchives, InPlaceAdmitsOnlyWholePieces) {
    mount(inPlace, twoFiles());
    EXPECT_THAT(callsOfRead(200, 250), ElementsAre("start", "0", "100", "200", "250", "250", "complete"));

    FileHandle const file("/pack/f");
    // 150 lies inside the piece from 100 to 199. The read below begins at a piece but ends at 250,
    // which is neither the end of a piece nor that of the file.
    EXPECT_EQ(readRange(file, 150, 50), readFailed);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "strick section start. Offset requested: 150"));
    EXPECT_EQ(readRange(file, 100, 150), readFailed);
    EXPECT_TRUE(
        log.contains(ovs::MSG_ERROR, "partial reading of sectors. Size requested: 150, file size is 450"));
}

TEST_F(GameArchives, RandomAccessReadsOnlyThePiecesThatItLacks) {
    auto const backing = mount(randomAccess, twoFiles());
    // Creating the driver has already read the header and the table, so the count starts anew.
    backing->reads = 0;
    callsOfRead(150, 1);
    callsOfRead(199, 1);
    EXPECT_EQ(backing->reads, 1);

    // The range 50 to 349 touches the pieces 0 to 3. Piece 1 is still held from above, so three
    // reads are added, and its 100 bytes come together with the 50 of piece 0 as the first
    // progress of 150.
    EXPECT_THAT(callsOfRead(50, 300), ElementsAre("start", "0", "150", "250", "300", "300", "complete"));
    EXPECT_EQ(backing->reads, 4);

    // Byte 310 of the reversed file is byte 139 of `source`. A piece held for "f" must not be used
    // for "g".
    EXPECT_EQ(readRange(FileHandle("/pack/g"), 310, 1), source.substr(449 - 310, 1));
    EXPECT_EQ(backing->reads, 5);
}

TEST_F(GameArchives, AFailedOrRefusedPieceReadFailsOnlyItsOwnRequest) {
    for (Factory const create : {inPlace, randomAccess}) {
        auto const backing = mount(create, twoFiles());
        FileHandle const file("/pack/f");
        backing->failsReads = true;
        EXPECT_EQ(readRange(file, 0, 200), readFailed);
        backing->failsReads = false;

        char byte = 0;
        File* const archive = backing->openFileLocked("");
        // Creating the request already takes the backing's slot, before start(). The driver is
        // then refused its piece read and must fail the request instead of waiting.
        Request* const holdsTheOnlySlot = archive->readAsync(0, 1, &byte, nullptr);
        EXPECT_EQ(readRange(file, 0, 200), readFailed);
        holdsTheOnlySlot->start();
        holdsTheOnlySlot->remove();
        backing->closeFileLocked(archive);

        // Neither failure may leave a slot taken or a piece marked as read, or this read would
        // fail or give wrong bytes.
        EXPECT_EQ(readRange(file, 0, 200), source.substr(0, 200));
    }
}

TEST_F(GameArchives, ReadsAllocateNothingAndTheDriverMayGoRightAfterOne) {
    folder.write("two.ga", twoFiles());
    for (int round = 0; round < 100; ++round) {
        // Released at the end of the round, straight after the read. The many rounds give a
        // completion that is still running the chance to meet the release.
        DriverPtr driver;
        randomAccess(driver, 1, "two.ga", IgnoreCase);
        File* const file = driver->openFileLocked("f");
        char bytes[450];
        {
            AllocationCounter const counter;
            ASSERT_TRUE(file->readSync(0, sizeof(bytes), bytes));
            ASSERT_EQ(counter.count(), 0u);
        }
        driver->closeFileLocked(file);
    }
}

TEST(DamagedGameArchives, LoadOrFailWithALoggedError) {
    builder::GameArchive archive(64, 4);
    archive.add("a", cstl::asBytes(std::string(100, 'r')), {Runs, {{XorKey, "k"}, {Reverse}}});
    archive.add("d/b", cstl::asBytes(std::string(100, 'v')), {VariableMatches});
    archive.add("d/c", cstl::asBytes(std::string(100, 'f')), {FixedMatches});

    for (Factory const create : {inPlace, randomAccess}) {
        auto const attempt = [&](std::vector<std::byte> const& bytes) {
            // A fresh Manager for every attempt, with room for just the two mounts below. The
            // first mount keeps the memory driver alive when create() replaces it in `driver`.
            cstl::ScopedSingleton<Manager> const manager(2u);
            DriverPtr driver;
            memory::createDriverMemoryFile(driver, bytes.data(), static_cast<uint32_t>(bytes.size()));
            manager->mount(driver, "/test.ga");
            create(driver, 1, "/test.ga", IgnoreCase);
            manager->mount(driver, "/");

            bool isSound = static_cast<GameArchiveBaseDriver&>(*driver).isReady();
            for (char const* path : {"a", "d/b", "d/c"}) {
                FileHandle const file(path);
                // A file that does not open is no failure, but one that opens must be readable.
                // The limit keeps a damaged size from asking for a huge buffer.
                isSound &= !file || readRange(file, 0, std::min(file->getSize(), 1000u)) != readFailed;
            }
            return isSound;
        };
        expectSurvivesDamage(archive.build(), attempt, {.mutations = 2000});
    }
}

} // namespace

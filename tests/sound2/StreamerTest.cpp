/*
 * Runs the sound streamer against a made-up file whose contents reveal any misplaced chunk. One
 * driver reads slowly on a worker thread and fails regularly, to try out readers on several
 * threads. The other reads only when the test says so, which makes the number of reads and
 * messages predictable. Resources ask for chunks, update() on the test's thread moves the streamer
 * along, and cursors take the chunks that have arrived. A last test sends numbers through the
 * streamer's queue with several producers and consumers.
 */
#include "fs/async/File.h"
#include "fs/async/Manager.h"
#include "fs/async/Request.h"
#include "fs/async/WorkerDriver.h"
#include "sound2/streamer/StreamerCommon.h"
#include "sound2/streamer/StreamerCursor.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <deque>

namespace sound2 {
namespace {

constexpr uint32_t fileChunks = 2560;

/// 20 MiB in which every word holds its own offset.
struct ChunksFile final : fs::async::File {
    using File::File;
    uint32_t getSize() const override { return fileChunks * streamChunkSize; }

    static void read(fs::async::Request const& request) {
        auto* const words = reinterpret_cast<uint32_t*>(request.getDestination());
        // The word at byte 4 of a read from offset 8192 holds 8196. As the value depends on the
        // place in the file and not in the buffer, a chunk delivered from the wrong slot or
        // address is noticed.
        for (uint32_t offset = 0; offset < request.getSize(); offset += sizeof(uint32_t)) {
            *(words + offset / sizeof(uint32_t)) = request.getOffset() + offset;
        }
    }
};

/// Takes its time, and fails now and then.
class UnreliableDriver final : public fs::async::WorkerDriver {
public:
    UnreliableDriver()
        : WorkerDriver(4, {thread::Priority::current(), thread::StackSize::current()}, "unreliable") {
        startWorker();
    }
    // The worker calls the overridden read(), so it has to stop while this class still exists,
    // before its members and then the base are destroyed.
    ~UnreliableDriver() override { stopWorker(); }

private:
    fs::async::File* openFile(char const* path) override { return new ChunksFile(this, path); }

    bool read(fs::async::Request const& request) override {
        std::this_thread::sleep_for(std::chrono::microseconds(300));
        ChunksFile::read(request);
        // Every 17th read reports a failure, although the words were written. The streamer has to
        // go by the answer and not by the contents of the memory.
        return ++_reads % 17 != 0;
    }

    uint32_t _reads = 0;
};

/// Reads when it is told to, and never the chunks from `firstBad` to `endBad`.
class SteppedDriver final : public fs::async::Driver {
public:
    SteppedDriver() : Driver(4) {}

    // Takes requests on the caller's thread until the queue is empty, and counts the failed ones
    // too.
    void serveAll() {
        while (fs::async::Request* const request = takeQueuedRequest()) {
            ++reads;
            uint32_t const first = request->getOffset() / streamChunkSize;
            uint32_t const end = first + request->getSize() / streamChunkSize;
            ChunksFile::read(*request);
            // Both ranges exclude their end. With bad chunks from 3 to 800, a read of 0 to 4 gives
            // 3 < 4 and fails as a whole, including its good chunks, while one of 0 to 3 gives 3 <
            // 3 and succeeds. With endBad at 0 the minimum is 0, so no read is bad.
            bool const isBad = std::max(first, firstBad) < std::min(end, endBad);
            isBad ? request->fail() : request->complete();
        }
    }

    uint32_t reads = 0;
    uint32_t firstBad = 0;
    uint32_t endBad = 0;

private:
    fs::async::File* openFile(char const* path) override { return new ChunksFile(this, path); }
};

/// Reads a resource to its end, and checks every word.
struct Reader {
    // The words hold offsets in the file, so counting starts at the first chunk of the resource
    // and not at 0.
    explicit Reader(StreamerResource& resource) : offset(resource.start * streamChunkSize) {
        cursor.open(resource);
    }

    /// Takes a chunk if there is one, and answers whether that was the last.
    bool step() {
        // Finding no chunk is no error: the reader stays where it is, and the caller steps again
        // later. Only a closed cursor means the end.
        if (StreamerChunk const chunk = cursor.nextChunk()) {
            auto const* word = reinterpret_cast<uint32_t const*>(chunk.bytes().data());
            for (uint32_t const end = offset + chunk.bytes().size(); offset < end;
                 offset += sizeof(uint32_t)) {
                wrongWords += *word++ != offset;
            }
        }
        return !cursor.isOpen();
    }

    StreamerCursor cursor;
    uint32_t offset;
    uint32_t wrongWords = 0;
};

class Streamer : public testing::Test {
protected:
    explicit Streamer(fs::async::DriverPtr driver = cstl::makeRef<UnreliableDriver>()) {
        // The folder has to be mounted before init(), which is given a path inside it.
        fs::async::Manager::instance()->mount(std::move(driver), "/sound");
        StreamerCommon::init("/sound/chunks");
    }

    // Runs before the members are destroyed, so the resources, the mounted files and the log are
    // still there while the streamer shuts down.
    ~Streamer() override { StreamerCommon::term(); }

    template <class Condition>
    bool updateUntil(Condition condition) {
        return support::waitUntil([&] {
            streamer().update();
            // Checked after every update, so that a slot that gets lost or is counted twice shows
            // at once and not only at the end.
            EXPECT_EQ(streamer().freeSlotCount() + streamer().usedSlotCount(), ChunkStore::slotCount);
            return condition();
        });
    }

    static StreamerCommon& streamer() { return *StreamerCommon::instance(); }

    support::LogCapture log;
    support::MountedFolder fileSystem;
    // A deque keeps its elements in place as it grows, so the references that readers and tests
    // hold stay valid. A vector would move them.
    std::deque<StreamerResource> resources;
};

TEST_F(Streamer, ServesManyReadersOfABankThatExceedsTheArena) {
    // 2560 / 14 gives 182 chunks each, 2548 in all. Two neighbouring readers share each resource,
    // which ends 100 bytes short of a full chunk to try out a partial last one; 100 is a multiple
    // of 4, so the words still come out even.
    constexpr uint32_t chunksEach = fileChunks / 14;
    std::deque<Reader> readers;
    for (uint32_t index = 0; index < 14; ++index) {
        resources.emplace_back(index * chunksEach, chunksEach * streamChunkSize - 100).preload();
        readers.emplace_back(resources.back());
        readers.emplace_back(resources.back());
    }

    // Half of the readers have a thread of their own, and the others fall behind them.
    std::jthread fast([&] {
        EXPECT_TRUE(support::waitUntil([&] {
            bool areDone = true;
            for (size_t index = 0; index < readers.size(); index += 2) {
                // The &= has no short circuit, so each of these readers gets its step even after
                // one has answered that it is not done.
                areDone &= readers[index].step();
            }
            return areDone;
        }));
    });
    uint32_t turn = 0;
    EXPECT_TRUE(updateUntil([&] {
        // Only one slow reader steps per update: turn 1 gives index 3, turn 13 gives 27 and turn
        // 14 gives 1. Odd indices belong to this thread alone and even ones to the other, so no
        // reader is shared.
        readers[++turn % 14 * 2 + 1].step();
        return streamer().readerCount() == 0;
    }));
    // The readers of the other thread may be looked at only once it has ended.
    fast.join();

    for (size_t index = 0; index < readers.size(); ++index) {
        EXPECT_EQ(readers[index].wrongWords, 0u);
        EXPECT_EQ(readers[index].offset, resources[index / 2].end * streamChunkSize - 100);
    }
    EXPECT_TRUE(log.contains("Streamer file read task failed"));

    // The slots become free again only when the resources give up their preloads as well.
    std::ranges::for_each(resources, &StreamerResource::unpreload);
    EXPECT_TRUE(updateUntil([] { return streamer().freeSlotCount() == ChunkStore::slotCount; }));
}

// With one chunk for each of 1500 resources no slot stays free, so a reader can be served only
// from slots that preloads have taken.
TEST_F(Streamer, APlayingSoundDisplacesTheBeginningsOfSilentOnes) {
    for (uint32_t address = 0; address < 1500; ++address) {
        resources.emplace_back(address, streamChunkSize).preload();
    }
    ASSERT_TRUE(updateUntil([] { return streamer().freeSlotCount() == 0; }));
    Reader reader(resources.back());
    EXPECT_TRUE(updateUntil([&] { return reader.step(); }));
    EXPECT_EQ(reader.wrongWords, 0u);
}

// Opening twice and closing twice must count as one reader that came and went, which leaves only
// `stays`. An absurd number of bytes per chunk must not carry a reader past its two chunks, and a
// resource of 0 bytes opens no cursor.
TEST_F(Streamer, CursorsLeaveExactlyTheirOwnMarksAndDistrustTheirResource) {
    StreamerResource& oversized = resources.emplace_back(0, 2 * streamChunkSize);
    oversized.bytesPerChunk = UINT32_MAX;
    Reader stays(oversized), leaves(oversized);
    leaves.cursor.open(oversized);
    leaves.cursor.close();
    leaves.cursor.close();
    EXPECT_FALSE(Reader(resources.emplace_back(5, 0)).cursor.isOpen());
    streamer().update();
    EXPECT_EQ(streamer().readerCount(), 1u);

    ASSERT_TRUE(updateUntil([&] { return stays.step(); }));
    EXPECT_EQ(stays.offset, 2 * streamChunkSize);
}

// The last address in the file is 2559, so `beyond` waits for a chunk that cannot come, and must
// not hold up `inside`. The test ends with both cursors open and reads still due, which the
// shutdown has to cope with.
TEST_F(Streamer, GoesOnPastAddressesBeyondTheFileAndStopsInMidRead) {
    Reader beyond(resources.emplace_back(fileChunks, streamChunkSize));
    Reader inside(resources.emplace_back(0, fileChunks * streamChunkSize));
    ASSERT_TRUE(updateUntil([&] { return inside.step() || inside.offset > 200 * streamChunkSize; }));
    EXPECT_FALSE(beyond.step());
    streamer().update();
}

class SteppedStreamer : public Streamer {
protected:
    // The base is built before the member, so the driver has to exist before either. The private
    // constructor takes it and hands the same one to both.
    SteppedStreamer() : SteppedStreamer(cstl::makeRef<SteppedDriver>()) {}

    /// All reads end within their frame.
    void passFrames(int count) {
        while (count-- > 0) {
            streamer().update();
            driver->serveAll();
        }
    }

    bool isLoaded(uint32_t address) {
        // Whatever is acquired is released again, so that asking does not keep a chunk in its
        // slot.
        auto const slot = streamer().store().acquire(address, 0);
        if (slot) {
            streamer().store().release(*slot);
        }
        return slot.has_value();
    }

    cstl::RefPtr<SteppedDriver> const driver;

private:
    explicit SteppedStreamer(cstl::RefPtr<SteppedDriver> const& stepped)
        : Streamer(stepped), driver(stepped) {}
};

TEST_F(SteppedStreamer, AReadBringsAllThatIsWantedOfItsChunks) {
    for (uint32_t index = 0; index < 100; ++index) {
        resources.emplace_back(10 * index, 10 * streamChunkSize).preload();
    }
    passFrames(60);
    EXPECT_EQ(streamer().usedSlotCount(), 1000u);
    // 1000 chunks in about 200 reads means about five to a read, instead of one read for each
    // chunk.
    EXPECT_NEAR(driver->reads, 200, 20);
}

// 0 and 2 lie just before the bad range and 800 just after it, so these must arrive even if a
// first read took in bad neighbours. In the second 60 frames there may be fewer than 600 reads,
// under ten a frame, although 797 chunks are still waiting. Messages are counted after both runs,
// so any logged anew at each retry would show.
TEST_F(SteppedStreamer, ChunksThatCannotBeReadAreLoggedOnceAndHoldNothingUp) {
    driver->firstBad = 3;
    driver->endBad = 800;
    for (uint32_t address = 0; address < 1000; ++address) {
        resources.emplace_back(address, streamChunkSize).preload();
    }
    passFrames(60);
    for (uint32_t const readable : {0, 2, 800, 999}) {
        EXPECT_TRUE(isLoaded(readable)) << readable;
    }
    uint32_t const earlierReads = driver->reads;
    passFrames(60);
    EXPECT_LT(driver->reads, earlierReads + 600);
    EXPECT_EQ(log.count("Streamer file read task failed"), 800u);

    // Makes every chunk readable, and the long run that follows shows that the failed ones are
    // tried again in time.
    driver->endBad = 0;
    passFrames(5000);
    EXPECT_EQ(streamer().usedSlotCount(), 1000u);
}

TEST(MTSafeQueue, HandsEveryValueToExactlyOneOfSeveralConsumers) {
    constexpr int valuesEach = 2000;
    MTSafeQueue<int, 3> queue;
    std::atomic<int> sum = 0;
    {
        std::vector<std::jthread> threads;
        for (int pair = 0; pair < 2; ++pair) {
            threads.emplace_back([&] {
                // The value goes up only by a push that succeeded, so a refused one is offered
                // again and none is left out.
                for (int value = 1; value <= valuesEach; value += queue.tryPush(value)) {
                    std::this_thread::yield();
                }
            });
            threads.emplace_back([&] {
                // Each consumer leaves after 2000 values, as many as one producer sends, so the
                // two pairs come out even and no thread is left waiting.
                for (int taken = 0; taken < valuesEach; std::this_thread::yield()) {
                    std::optional<int> const value = queue.tryPop();
                    taken += value.has_value();
                    sum += value.value_or(0);
                }
            });
        }
    }
    // The threads were joined at the end of the block. Twice the sum of 1 to 2000 is 2000 * 2001 =
    // 4002000.
    EXPECT_EQ(sum, valuesEach * (valuesEach + 1));
    EXPECT_FALSE(queue.tryPop());
}

} // namespace
} // namespace sound2

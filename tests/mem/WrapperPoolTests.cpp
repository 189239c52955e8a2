/*
 * Checks the pools that wrap another pool to find memory errors. One test reads the raw bytes that
 * the debug pool lays around a block, by placing it on a host whose buffer stays open to
 * inspection. Another compares the leak report printed when a debug pool dies, and the last one
 * the messages of a tracking pool. Captured output or log text serves as the evidence, so each
 * capture must exist before the calls it observes.
 */
#include "cstl/Unaligned.h"
#include "mem/pools/BufferPool.h"
#include "mem/pools/DebugPool.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/log/OutputCapture.h"

#include <gmock/gmock.h>

#include <cinttypes>

namespace {

using namespace mem;
using namespace mem::pools;
using namespace testing;
using support::LocalPool;

// With 8 byte pointers the header takes 32 bytes and the trailer 24.
constexpr size_t headerSize = 4 * sizeof(void*);
constexpr size_t trailerSize = 2 * sizeof(void*) + 8;

/// Hands out one buffer again and again, and leaves it readable after a free.
class OpenPool final : public Pool {
public:
    OpenPool() : Pool("open") {}

    char const* className() const override { return "OpenPool"; }
    void* alloc(size_t size, size_t, void const*, unsigned) override {
        requestedSize = size;
        return buffer;
    }
    void* realloc(void*, size_t size, size_t, void const*, unsigned) override {
        // Refuses anything beyond 256 bytes, which lets a test provoke a failed resize.
        return size <= sizeof(buffer) ? buffer : nullptr;
    }
    void free(void*, void const*, unsigned) override {}

    alignas(64) char buffer[256] = {};
    size_t requestedSize = 0;
};

// Four copies limit the result to four pattern lengths. With 16 characters that is 64, enough for
// the longest use, 20 + 32 = 52 bytes.
std::string repeated(std::string const& pattern, size_t length) {
    return (pattern + pattern + pattern + pattern).substr(0, length);
}

TEST(DebugPool, SurroundsABlockWithGuardsAndBookkeeping) {
    support::OutputCapture const quiet;
    LocalPool<OpenPool> const host;
    DebugPool pool(host.handle(), "debug", 20, 8);
    char const site = 0;
    auto* const block = static_cast<char*>(pool.allocate(5, 2, &site, AT_ARRAY | alreadyReportedMark));

    // The front guard of 20 bytes and the header come before the user's bytes. With 8 byte
    // pointers the block starts at offset 52.
    ASSERT_EQ(block, host->buffer + 20 + headerSize);
    EXPECT_EQ(host->requestedSize, 20 + headerSize + 8 + 8 + trailerSize);
    // The pattern has 16 characters, so 20 guard bytes hold it once and then its first four again.
    EXPECT_EQ(std::string(host->buffer, 20), "memDbgTstPatternmemD");
    // The 5 user bytes and the 8 guard bytes end at 13, but the trailer starts at 16. The guard
    // pattern also fills the gap, which makes 11 bytes of it.
    EXPECT_EQ(std::string(block, 16), std::string(5, '\xFC') + "memDbgTstPa");
    char const* const trailer = block + 16;
    // The last two header slots lead back to the start of the host's block and forward to the
    // trailer.
    EXPECT_EQ(cstl::loadUnaligned<void*>(block - 2 * sizeof(void*)), host->buffer);
    EXPECT_EQ(cstl::loadUnaligned<void*>(block - sizeof(void*)), trailer);
    EXPECT_EQ(cstl::loadUnaligned<size_t>(trailer), 5u);
    EXPECT_EQ(cstl::loadUnaligned<void*>(trailer + sizeof(size_t)), &site);
    EXPECT_EQ(cstl::loadUnaligned<uint32_t>(trailer + trailerSize - 8), 0u);
    // One word packs the pool id into the low bits, the allocation type from bit 16 and the mark
    // passed with the type from bit 24.
    EXPECT_EQ(cstl::loadUnaligned<uint32_t>(trailer + trailerSize - 4),
              pool.getId() | AT_ARRAY << 16 | 1 << 24);
    EXPECT_EQ(pool.getBytesInUse(), 16 + trailerSize);

    // The whole buffer is compared, not just the user's bytes, because guards, header and trailer
    // must also be intact after the refusal for the later free to work.
    std::string const before(host->buffer, sizeof(host->buffer));
    EXPECT_EQ(pool.reallocate(block, 1000, 2), nullptr);
    EXPECT_EQ(std::string(host->buffer, sizeof(host->buffer)), before) << "a failed resize leaves no trace";

    pool.deallocate(block);
    // The pattern starts afresh behind the 5 user bytes, which get a filler of their own. It
    // covers the remaining 11 bytes up to the trailer and the trailer itself.
    EXPECT_EQ(std::string(host->buffer, host->requestedSize),
              repeated("already_deleted_", 20 + headerSize) + std::string(5, '\xFD') +
                  repeated("already_deleted_", 11 + trailerSize));
    EXPECT_EQ(pool.getBytesInUse(), 0u);
    EXPECT_EQ(pool.getPeakBytesInUse(), 16 + trailerSize);
}

TEST(DebugPool, ReportsItsLiveBlocksNewestFirst) {
    support::OutputCapture const output;
    char lines[200];
    {
        DebugPool pool(support::bufferPool(1024), "leaky");
        void* const old = pool.allocate(10, 4, reinterpret_cast<void*>(0xA0), AT_SCALAR);
        // Takes allocation number 1 and is freed again, so the report shows 2 and 0: numbers are
        // not closed up.
        void* const freed = pool.allocate(20, 4);
        void* const young = pool.allocate(30, 4, reinterpret_cast<void*>(0xB0), 77);
        pool.deallocate(freed);
        // The addresses differ from run to run, so the expected lines are built while the blocks
        // exist. The report itself appears when the pool dies at the end of this scope.
        std::snprintf(lines, sizeof(lines),
                      " 0x000000b0 | 0x%08" PRIxPTR " |         30 |           2 | 77 (<unknown>) \n"
                      " 0x000000a0 | 0x%08" PRIxPTR " |         10 |           0 | 1 (SCALAR) \n",
                      reinterpret_cast<uintptr_t>(young), reinterpret_cast<uintptr_t>(old));
    }
    std::string const heavy = std::string(64, '=') + "\n";
    std::string const light = std::string(64, '-') + "\n";
    EXPECT_EQ(output.text(), heavy +
                                 "= MEMORY LEAKS FOUND IN POOL 'leaky':\n"
                                 "use an instruction address resolver to explore details\n"
                                 "   codeAddr |   userAddr |   userSize | allocNumber | type \n" +
                                 light + lines + light + "total count: 2 | total user size: 40\n" + heavy);
}

TEST(TrackingPool, LogsMisuseAndServesTheRequestAnyway) {
    PoolPtr const host = support::bufferPool(4096);
    PoolPtr pool;
    createTrackingPool(pool, "tracked", 1, host);
    // Measured after the tracking pool was made, so its own storage counts as used and only the
    // later requests can change the figure.
    size_t const used = static_cast<BufferPool&>(*host).getUsedSize();
    support::LogCapture log;

    void* const block = pool->allocate(8, 4, callSite(), AT_SCALAR);
    // The first block fills the only cell, so the resize logs the type mismatch, finds no free
    // cell and returns null. The old block stays valid and is freed next.
    EXPECT_EQ(pool->reallocate(block, 16, 4, callSite(), AT_MALLOC), nullptr);
    pool->deallocate(block, callSite(), AT_ARRAY);
    // This block never came from the pool. Resizing and freeing it are still carried out, each
    // with a message, and the host's usage is unchanged afterwards.
    pool->deallocate(pool->reallocate(std::malloc(8), 16, 4));

    EXPECT_EQ(static_cast<BufferPool&>(*host).getUsedSize(), used);
    EXPECT_THAT(
        log.texts(),
        ElementsAre("Reallocation mismatch! Expected allocation type [1], but got [3]!",
                    "No free cells left in TrackingPool(tracked) with capacity: 1",
                    "Deallocation mismatch! Expected allocation type [1], but got [2]!",
                    "Reallocation mismatch! Expected realloc(), but went through our pool for some weird "
                    "reason!",
                    "Deallocation mismatch! Expected free(), but got delete!"));
}

} // namespace

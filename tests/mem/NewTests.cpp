/*
 * Checks how objects and raw memory are taken from pools and given back, through the pooled create
 * functions, global new and the ovsMalloc family. PoolBalance counts what is still live since its
 * own creation, so its place among the set-up lines decides what is counted. Requests for zero
 * bytes and for impossible sizes have their own tests.
 */
#include "mem/Malloc.h"
#include "mem/Owned.h"
#include "mem/pools/NullPool.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

#include <cstring>

namespace {

using namespace mem;
using support::bufferPool;
using support::isAligned;
using support::PoolBalance;

struct Left {
    virtual ~Left() = default;
};

struct Right {
    virtual ~Right() = default;
};

/// Its destructor frees into the default pool, before and after a nested pooled delete.
struct alignas(32) Composite : Left, Right {
    explicit Composite(PoolPtr const& other) : nested(makeOwned<Left>(other)) {}

    std::unique_ptr<int[]> freedLast = std::make_unique<int[]>(3);
    Owned<Left> nested;
    std::unique_ptr<int> freedFirst = std::make_unique<int>();
};

TEST(PooledObjects, EveryBlockReturnsToItsOwnPoolEvenThroughASecondBase) {
    PoolPtr const pool = bufferPool(1024);
    PoolPtr const other = bufferPool(1024);
    PoolBalance everywhere;
    PoolBalance inPool(pool);

    // The handle keeps the address of the second base, which isn't the start of the block, so
    // deletion has to recover the start. The four blocks are the Composite, its int array, the
    // nested Left and the single int.
    Owned<Right> object = makeOwned<Composite>(pool, other);
    EXPECT_TRUE(isAligned(static_cast<Composite*>(object.get()), 32));
    EXPECT_EQ(inPool.liveBytes(), sizeof(Composite));
    EXPECT_EQ(everywhere.liveBlocks(), 4u);
    object.reset();
    EXPECT_EQ(everywhere.liveBlocks(), 0u) << everywhere.report();
}

TEST(PooledObjects, AnObjectMayHoldTheLastHandleOfItsPool) {
    struct Tenant {
        PoolPtr pool;
    };
    PoolBalance balance;
    Tenant* tenant = nullptr;
    if (PoolPtr const pool = bufferPool(256)) {
        tenant = create<Tenant>(pool, Tenant{pool});
    }
    // The handle passed here lies inside the object to be destroyed and is the pool's last, so the
    // pool must survive the destructor until the block is returned.
    destroy(tenant->pool, tenant);
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(PooledObjects, NothingIsConstructedWithoutMemory) {
    struct Forbidden {
        Forbidden() { ADD_FAILURE(); }
    };
    for (PoolPtr const& pool : {PoolPtr(&pools::NullPool::defaultInstance), PoolPtr()}) {
        EXPECT_EQ(makeOwned<Forbidden>(pool), nullptr);
        EXPECT_EQ(createArray<Forbidden>(pool, 2), nullptr);
        // A placement form that can't throw may return null, and the new expression then skips the
        // constructor.
        EXPECT_EQ(new (std::nothrow, callSite(), pool, 4) Forbidden, nullptr);
        EXPECT_EQ(new (std::nothrow, callSite(), pool, 4) Forbidden[2], nullptr);
    }
    EXPECT_EQ(allocateArray<uint64_t>(defaultPool(), impossibleSize / 8 + 2), nullptr);
}

TEST(PooledObjects, ArraysAreDestroyedFromTheirEnd) {
    static std::string order;
    struct Element {
        ~Element() { order += name; }
        char name;
    };
    Element* const elements = createArray<Element>(defaultPool(), 3, 128);
    EXPECT_TRUE(isAligned(elements, 128));
    // Element leaves its name uninitialized, so the names are written straight into the array; the
    // destructors then record c, b, a.
    std::memcpy(static_cast<void*>(elements), "abc", 3);
    destroyArray(defaultPool(), elements, 3);
    EXPECT_EQ(order, "cba");
}

TEST(GlobalNew, EveryFormUsesTheDefaultPoolAndGivesARealBlockForZeroBytes) {
    constexpr std::align_val_t page{4096};
    PoolBalance balance(defaultPool());
    void* const plain[] =
        {operator new(0), operator new[](0), operator new(0, std::nothrow), operator new[](0, std::nothrow)};
    void* const aligned[] =
        {operator new(0, page), operator new[](0, page), operator new(0, page, std::nothrow),
                                                         operator new[](0, page, std::nothrow)};
    EXPECT_EQ(balance.liveBlocks(), 8u);
    for (int form = 0; form < 4; ++form) {
        EXPECT_TRUE(isAligned(plain[form], 16) && isAligned(aligned[form], 4096));
    }
    // Each block goes back through a form that matches its new: plain or aligned, single or array.
    // The ninth block below covers the aligned nothrow delete of a single object.
    operator delete (plain[0], size_t{0});
    operator delete[](plain[1], size_t{0});
    operator delete(plain[2], std::nothrow);
    operator delete[](plain[3], std::nothrow);
    operator delete(aligned[0], 0, page);
    operator delete[](aligned[1], 0, page);
    operator delete(aligned[2], page);
    operator delete[](aligned[3], page, std::nothrow);
    operator delete(operator new(0, page), page, std::nothrow);
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(GlobalNewDeathTest, OnlyTheNothrowFormsGiveNull) {
    size_t volatile const tooMuch = impossibleSize - 3;
    EXPECT_EQ(operator new(tooMuch, std::nothrow), nullptr);
    // The throwing form ends the process with a message instead of raising an exception; the death
    // test runs it in a child process.
    EXPECT_DEATH(operator delete(operator new(tooMuch)), "out of memory");
}

TEST(OvsMalloc, TheEmptyBlockBehavesLikeAnyOther) {
    PoolBalance balance;
    void* const empty = ovsMalloc(0);
    EXPECT_NE(empty, nullptr);
    EXPECT_EQ(ovsCalloc(0, 8), empty);
    EXPECT_EQ(ovsMallocAlign(64, 0), empty);
    // Zero-size requests share one address, and freeing it, even twice, changes nothing:
    // ovsRealloc() still accepts it afterwards.
    ovsFree(empty);
    ovsFreeAlign(empty);
    ovsFree(nullptr);

    void* const grown = ovsRealloc(empty, 10);
    EXPECT_EQ(balance.liveBytes(), 10u);
    EXPECT_EQ(ovsRealloc(grown, 0), nullptr);
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(OvsMalloc, FillsCopiesAndAligns) {
    // Leaves ones in freed memory of the size that ovsCalloc(3, 20) asks for next, so zeros found
    // there are less likely to be luck.
    ovsFree(std::memset(ovsMalloc(60), 1, 60));
    auto* const zeros = static_cast<char*>(ovsCalloc(3, 20));
    void* const aligned = ovsMallocAlign(256, 1);
    char* const copy = ovsStrdup("text");
    // This copy is released with delete[], whereas the one from ovsStrdup() goes to ovsFree().
    std::unique_ptr<char[]> const arrayCopy(ovsStrdupNew("more"));
    EXPECT_EQ(std::string(zeros, 60), std::string(60, '\0'));
    EXPECT_TRUE(isAligned(aligned, 256));
    EXPECT_STREQ(copy, "text");
    EXPECT_STREQ(arrayCopy.get(), "more");
    ovsFree(zeros);
    ovsFreeAlign(aligned);
    ovsFree(copy);
}

TEST(OvsMalloc, AnOverflowingProductFailsWithAnError) {
    support::LogCapture log(ovs::MSG_ERROR);
    // The count times 16 comes to more than impossibleSize, so the product has to be checked
    // before anything is allocated.
    EXPECT_EQ(ovsCalloc(impossibleSize / 16 + 2, 16), nullptr);
    EXPECT_THAT(log.texts(), testing::ElementsAre(testing::StartsWith("ovsCalloc(): failed on size ")));
}

} // namespace

/*
 * Checks a reference count that lives inside the counted object: RefPtr raises and lowers it, and
 * the last release destroys the object. Nodes report their death to a counter owned by the test,
 * while a pool balance shows whether the memory came back as well. The cases cover assignment, a
 * custom way to free, two threads releasing at once, and copies of the object itself.
 */
#include "cstl/RefPtr.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/memory/PoolBalance.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <barrier>
#include <thread>

namespace {

using cstl::makeRef;
using cstl::RefPtr;

struct FirstBase {
    virtual ~FirstBase() = default;
};

// RefObject is deliberately the second base, so a RefObject pointer need not hold the address at
// which the Node was allocated. Freeing through RefPtr<RefObject> has to find the block's real
// start. The `deaths` counter must outlive the node.
struct Node : FirstBase, cstl::RefObject {
    explicit Node(std::atomic<int>& deaths) : deaths(deaths) {}
    ~Node() override { ++deaths; }

    std::atomic<int>& deaths;
    RefPtr<Node> next;
};

TEST(RefPtr, AssignmentKeepsTheNewObjectAliveWhileTheOldOneDies) {
    support::PoolBalance balance;
    std::atomic<int> deaths = 0;
    RefPtr<Node> head = new Node(deaths);
    head->next = makeRef<Node>(deaths);

    // The count is 1 in both self-assignments, so releasing the old object before retaining the
    // new one would destroy the node here.
    head = *&head;
    head = head.get();
    EXPECT_EQ(head->getRefCount(), 1u);
    // The old head owns the only handle to the new one. The new node must be retained before the
    // old one dies and takes its `next` along.
    head = head->next;
    EXPECT_EQ(deaths, 1);

    RefPtr<cstl::RefObject> base = std::move(head);
    EXPECT_EQ(head, nullptr);
    EXPECT_EQ(base->getRefCount(), 1u);
    base.reset();
    EXPECT_EQ(deaths, 2);
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(RefPtr, AClassMayFreeItselfIntoItsOwnPool) {
    struct Pooled : cstl::RefObject {
        explicit Pooled(mem::PoolPtr const& pool) : pool(pool) {}
        void destroy() override { mem::destroy(pool, this); }

        mem::PoolPtr pool;
    };
    support::PoolBalance balance;
    RefPtr<Pooled> object;
    // The local handle ends with this block, so from then on the object's own member keeps the
    // pool alive, and the object must release its memory while it still holds that member.
    if (mem::PoolPtr const pool = support::bufferPool(256)) {
        object = mem::create<Pooled>(pool, pool);
    }
    EXPECT_EQ(balance.liveBlocks(), 2u);
    object = nullptr;
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(RefPtr, ExactlyOneOfTwoRacingThreadsDestroysTheObject) {
    constexpr int objectCount = 2000;
    std::atomic<int> deaths = 0;
    std::vector<RefPtr<Node>> mine(objectCount);
    std::ranges::generate(mine, [&] { return makeRef<Node>(deaths); });
    std::vector<RefPtr<Node>> theirs = mine;

    // Both threads wait here and then drop their handles together, so many of the 2000 objects may
    // see two decrements at the same time. Fewer deaths than 2000 would mean a leak, more a double
    // destruction.
    std::barrier start(2);
    std::thread other([&] {
        start.arrive_and_wait();
        theirs.clear();
    });
    start.arrive_and_wait();
    mine.clear();
    other.join();
    EXPECT_EQ(deaths, objectCount);
}

TEST(RefObject, ACountIsNeverCopied) {
    RefPtr<cstl::RefObject> const original = makeRef<cstl::RefObject>();
    // No RefPtr holds the copy, so it starts at 0. The assignment back must likewise leave the
    // original at 1, the number of handles to it.
    cstl::RefObject copy = *original;
    EXPECT_EQ(copy.getRefCount(), 0u);
    *original = copy;
    EXPECT_EQ(original->getRefCount(), 1u);
}

} // namespace

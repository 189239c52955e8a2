/*
 * Calls made through a Speaker's rpc_ members are written into the buffer of its group and run
 * when processCalls drains it, after which the speaker's calls list shows what ran and in which
 * order. The tests vary who posts, who drains, and what disappears between the two. With
 * DeferredMainThreadCall the bound thread skips the queue and runs its own calls directly. Workers
 * wait when a buffer is full, while the owning thread goes on posting.
 */
#include "net/rpc/Manager.h"
#include "net/rpc/groups/DeferredMainThreadCall.h"
#include "tests/net/NetTest.h"
#include "tests/net/Speaker.h"

namespace net::test {
namespace {

using rpc::groups::DeferredDirectCall;
using rpc::groups::DeferredMainThreadCall;
using Calls = Speaker::Calls;

// The member order matters: the group is built on the buffer and the speaker on the group, and
// destruction goes the other way round.
template <class GroupType, size_t BufferSize>
struct Queue {
    std::byte buffer[BufferSize];
    GroupType group{2, buffer};
    Speaker speaker{&group};
};

TEST(DeferredCalls, RunInPostingOrderWithEveryKindOfArgument) {
    Queue<DeferredDirectCall, 1024> queue;
    int counter = 0;
    std::byte memory[8];
    auto value = rpc::StreamBoth::writer(memory);
    // The high byte is written first, so memory starts with "ab" and the call's 'c' completes
    // "abc".
    value.write<uint16_t>('a' << 8 | 'b');

    // The temporary string is gone before processCalls, so the text has to be copied while
    // posting.
    queue.speaker.rpc_say(std::string("copied").c_str());
    queue.speaker.rpc_say(nullptr);
    queue.speaker.rpc_mix(true, 255, 65535, -7, 4000000000);
    queue.speaker.rpc_bump(&counter);
    queue.speaker.rpc_keep(cstl::makeRef<Token>());
    queue.speaker.rpc_keep(nullptr);
    queue.speaker.rpc_blob(value, 'c');
    EXPECT_EQ(queue.speaker.calls, Calls());

    queue.group.processCalls();
    EXPECT_EQ(queue.speaker.calls,
              Calls({"copied", "<null>", "1;255;65535;-7;4000000000;", "token", "no token", "abc"}));
    EXPECT_EQ(counter, 1);
}

TEST(DeferredCalls, MayBeComposedByHandInAnyBuffer) {
    Queue<DeferredDirectCall, 1024> queue;
    std::byte memory[16];
    rpc::CustomBuffer supplied(memory);
    rpc::AllocFreeBuffer allocated(sizeof(memory));
    // Composes a call by hand: beginCall opens it, the arguments follow in the method's order, and
    // endCall hands it over. The buffer can be released at once because the group no longer needs
    // these bytes when it drains.
    auto const say = [&](rpc::Buffer& buffer, char const* text) {
        std::span<std::byte> const bytes = buffer.acquire();
        auto call = rpc::StreamBoth::writer(bytes);
        queue.speaker.rpc_say.beginCall(call);
        call.writeString(text);
        queue.speaker.rpc_say.endCall(call);
        buffer.release(bytes);
    };
    LogCapture log;
    say(supplied, "one");
    say(allocated, "two");
    // These 26 characters exceed the 16 bytes of the buffer. This is the one drop that is logged;
    // the later call of the detached speaker vanishes silently.
    say(allocated, "more than the buffer holds");
    queue.group.processCalls();
    queue.speaker.detach();
    say(supplied, "three");
    queue.group.processCalls();
    EXPECT_EQ(queue.speaker.calls, Calls({"one", "two"}));
    EXPECT_THAT(log.texts(), testing::ElementsAre("call buffer overflow, dropping a call of say"));
}

TEST(DeferredCalls, AMethodMayPostAndDrainItsOwnGroup) {
    Queue<DeferredDirectCall, 1024> queue;
    // The hook runs before the text is recorded. If the nested processCalls drained the queue, "b"
    // would come before "a"; as it runs nothing, both pings wait behind "b".
    queue.speaker.beforeSaying = [&](char const*) {
        queue.speaker.rpc_ping();
        queue.group.processCalls();
    };
    queue.speaker.rpc_say("a");
    queue.speaker.rpc_say("b");
    queue.group.processCalls();
    EXPECT_EQ(queue.speaker.calls, Calls({"a", "b", "ping", "ping"}));
}

TEST(DeferredCalls, AReferenceEndsWithItsCallHoweverThatEnds) {
    cstl::RefPtr<Token> const token = cstl::makeRef<Token>();
    std::byte buffer[256];
    std::optional<DeferredDirectCall> group(std::in_place, 1, buffer);
    std::optional<Speaker> speaker(&*group);
    // The order counts: the third ending rebuilds the group on a single byte, and the fourth
    // relies on that, since its call is dropped while being posted. The others run the call,
    // destroy its target, or destroy the group that holds it.
    std::function<void()> const endings[] = {
        [&] { group->processCalls(); }, [&] { speaker.emplace(&*group); },
        [&] { speaker->attach(&group.emplace(1, std::span(buffer, 1))); },
        [] {}, // too large for the new buffer
    };
    for (auto const& end : endings) {
        speaker->rpc_keep(token);
        end();
        EXPECT_EQ(token->getRefCount(), 1u);
    }
}

TEST(DeferredCalls, ThoseOfADetachedObjectNeverReachTheNextHolderOfItsId) {
    Queue<DeferredDirectCall, 1024> queue;
    std::optional<Speaker> other(&queue.group);
    // Two pings to the old object are pending when it is replaced, one posted before draining and
    // one here. Only the text posted after the replacement may arrive.
    queue.speaker.beforeSaying = [&](char const*) {
        other->rpc_ping();
        other.emplace(&queue.group);
        other->rpc_say("for the new one");
    };
    queue.speaker.rpc_say("replace");
    other->rpc_ping();
    queue.group.processCalls();
    EXPECT_EQ(other->calls, Calls({"for the new one"}));
}

TEST(DeferredCalls, OneThatCannotFitIsLoggedAndDroppedWhole) {
    Queue<DeferredDirectCall, 65536> large;
    Queue<DeferredDirectCall, 64> small;
    // The large buffer could hold both texts, so the second one, a single character longer, is
    // refused by a limit on the call itself and not for lack of room.
    std::string const longest(16384 - 2, 'x');
    LogCapture log;
    large.speaker.rpc_say(longest.c_str());
    large.speaker.rpc_say((longest + "x").c_str());
    small.speaker.rpc_say(std::string(64, 'x').c_str());
    large.group.processCalls();
    small.group.processCalls();
    EXPECT_EQ(large.speaker.calls, Calls({longest}));
    EXPECT_EQ(small.speaker.calls, Calls());
    EXPECT_EQ(log.count("overflow"), 2u) << log.text();
}

TEST(DeferredCalls, AWorkerWaitsForRoomButTheOwnerDoesNot) {
    // Exactly two pings fit, as they consist of a header alone; the worker's third has to wait.
    Queue<DeferredDirectCall, 2 * DeferredDirectCall::entryHeaderSize> queue;
    std::atomic<int> posted = 0;
    std::jthread worker([&] {
        for (; posted < 3; ++posted) {
            queue.speaker.rpc_ping();
        }
    });
    ASSERT_TRUE(waitUntil([&] { return posted >= 2; }));
    // The owner posts into the full group without blocking. The waiting ping gets in only after
    // draining, hence its index 102 behind 2 pings and 100 texts.
    for (int i = 0; i < 100; ++i) {
        queue.speaker.rpc_say("x");
    }
    EXPECT_EQ(posted, 2);

    queue.group.processCalls();
    worker.join();
    queue.group.processCalls();
    Calls expected(103, "x");
    expected[0] = expected[1] = expected[102] = "ping";
    EXPECT_EQ(queue.speaker.calls, expected);
}

TEST(DeferredCalls, TheOwnerMayWaitForAWorkerThatIsWaitingForRoom) {
    Queue<DeferredDirectCall, DeferredDirectCall::entryHeaderSize + 3> queue;
    // The temporary thread is joined here, before anything is drained, so the second call must get
    // through although nobody makes room for it.
    std::jthread([&] {
        queue.speaker.rpc_say("a");
        queue.speaker.rpc_say("b");
    }).join();
    queue.group.processCalls();
    EXPECT_EQ(queue.speaker.calls, Calls({"a", "b"}));
}

TEST(DeferredCalls, FourPostersAgainstAFullGroupLoseAndReorderNothing) {
    constexpr size_t posterCount = 4, callCount = 400;
    crt::ComponentUse<rpc::Manager> manager;
    Queue<DeferredDirectCall, 4096> queue;
    Queue<DeferredDirectCall, 4096> echoes;
    // Long texts go through the shared call buffer, which the draining thread then needs as well.
    auto const text = [](size_t poster, size_t i) {
        return std::string(1 + i * 5, static_cast<char>('a' + poster));
    };
    // Runs on the draining thread, which owns echoes too and so may overfill it without waiting.
    queue.speaker.beforeSaying = [&](char const* said) { echoes.speaker.rpc_say(said); };

    // Declared after both queues, so that an early return joins the posters before their group is
    // destroyed.
    std::vector<std::jthread> posters;
    for (size_t poster = 0; poster < posterCount; ++poster) {
        posters.emplace_back([&, poster] {
            for (size_t i = 0; i < callCount; ++i) {
                queue.speaker.rpc_say(text(poster, i).c_str());
            }
        });
    }
    ASSERT_TRUE(waitUntil([&] {
        queue.group.processCalls();
        return queue.speaker.calls.size() == posterCount * callCount;
    }));
    echoes.group.processCalls();

    // Posters may interleave freely, but the texts of one poster must keep their order. The first
    // letter names the poster, and next holds the index expected from it.
    size_t next[posterCount] = {};
    for (std::string const& call : echoes.speaker.calls) {
        size_t const poster = call[0] - 'a';
        ASSERT_EQ(call, text(poster, next[poster]++));
    }
    EXPECT_THAT(next, testing::Each(callCount));
}

TEST(MainThreadCalls, RunAtOnceOnlyOnTheBoundThread) {
    Queue<DeferredMainThreadCall, 1024> queue;
    // Before a thread is bound, even the later owner's call is queued.
    queue.speaker.rpc_say("unbound");
    queue.group.bindToCurrentThread();
    std::jthread([&] { queue.speaker.rpc_say("worker"); }).join();
    queue.speaker.rpc_say("owner");
    EXPECT_EQ(queue.speaker.calls, Calls({"owner"}));
    queue.group.processCalls();
    EXPECT_EQ(queue.speaker.calls, Calls({"owner", "unbound", "worker"}));
}

TEST(MainThreadCalls, ANestedCallLeavesTheOuterArgumentsIntact) {
    crt::ComponentUse<rpc::Manager> manager;
    Queue<DeferredMainThreadCall, 64> queue;
    queue.group.bindToCurrentThread();
    std::string const outer(5000, 'o'), inner(6000, 'i');
    queue.speaker.beforeSaying = [&](char const* text) {
        // The hook runs for the inner text as well, and this comparison ends the recursion. The
        // inner text is the longer one, so sharing the outer one's memory would overwrite all of
        // it.
        if (text == outer) {
            queue.speaker.rpc_say(inner.c_str());
        }
    };
    queue.speaker.rpc_say(outer.c_str());
    EXPECT_EQ(queue.speaker.calls, Calls({inner, outer}));
}

} // namespace
} // namespace net::test

/*
 * Tests the queue that carries events to the thread that delivers them, and the peers that post
 * into it. Each event appends a letter to one string, so the string a delivery returns shows which
 * events ran and in what order. Peers share the queue's order, but received data also takes up a
 * limited room, and a poster waits when it is full. The flooding tests therefore post from a
 * second thread while the test's own thread delivers.
 */
#include "game/net/events/PeerEvents.h"

#include <gtest/gtest.h>

#include <future>

using net::EventQueue;
using net::PeerEvents;

namespace {

// Two posts of this size fill a peer's room, so a third has to wait.
constexpr size_t halfOfTheRoom = PeerEvents::maxWaitingBytes / 2;

class Events : public testing::Test {
protected:
    EventQueue::Event say(std::string const& word) {
        // The word is copied into the event, while the letters go to the fixture, which must
        // outlive the event.
        return [this, word] { heard += word; };
    }

    /// What one delivery says.
    std::string deliver() {
        queue.deliver();
        return std::exchange(heard, "");
    }

    std::string heard;
    EventQueue queue;
    cstl::RefPtr<PeerEvents> const peer = new PeerEvents(queue);
};

} // namespace

TEST_F(Events, ComeInTheirOrderWhoeverPostsThem) {
    peer->post(say("a"));
    queue.post(say("b"));
    peer->postReceived(1, say("c"));
    queue.post(say("d"));
    EXPECT_EQ(deliver(), "abcd");
}

// The event posts itself again and even asks for a delivery from inside one. Neither may make it
// run twice in the same round.
TEST_F(Events, ThatAnEventPostsWaitForTheNextDelivery) {
    EventQueue::Event const again = [&] {
        heard += "x";
        queue.post(again);
        queue.deliver();
    };
    queue.post(again);
    queue.post(say("y"));
    EXPECT_EQ(deliver(), "xy");
    EXPECT_EQ(deliver(), "x");
    // The event is queued once more and refers to a local variable of this test, so the queue is
    // closed before that variable goes.
    queue.close();
}

TEST_F(Events, OfADroppedPeerAreNotHeardEvenInTheSameDelivery) {
    peer->post(say("a"));
    queue.post([&] { peer->drop(); });
    // This is queued before the drop has run and is silenced all the same. "c" belongs to no peer
    // and is still heard.
    peer->post(say("b"));
    queue.post(say("c"));
    EXPECT_EQ(deliver(), "ac");
    peer->post(say("d"));
    EXPECT_EQ(deliver(), "");
}

TEST_F(Events, OfAFloodingPeerWaitForRoomWhichAnswersDoNotNeed) {
    auto flood = std::async(std::launch::async, [&] {
        for (int count = 0; count < 5; ++count) {
            peer->postReceived(halfOfTheRoom, say("x"));
        }
    });
    EXPECT_EQ(flood.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    // Posted straight to the queue, it needs no room and can't get stuck behind the flood.
    queue.post(say("y"));
    EXPECT_EQ(deliver(), "xxy");
    while (flood.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
        // At most two halves fit at a time, however the two threads interleave.
        EXPECT_LE(deliver().size(), 2u);
    }
}

TEST_F(Events, LetTheirPosterGoWhenNobodyWantsThemAnyMore) {
    for (bool const isDropped : {false, true}) {
        cstl::RefPtr<PeerEvents> const flooder = new PeerEvents(queue);
        auto flood = std::async(std::launch::async, [&] {
            for (int count = 0; count < 5; ++count) {
                flooder->postReceived(halfOfTheRoom, say("x"));
            }
        });
        EXPECT_EQ(flood.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
        if (isDropped) {
            flooder->drop();
        } else {
            flooder->setMayWait(false);
        }
        flood.get();
        // The flood has ended before this delivery, so all five posts have been made. A dropped
        // peer loses even the two that were already queued; one that may not wait gets all five
        // in, beyond its room.
        EXPECT_EQ(deliver(), isDropped ? "" : "xxxxx");
    }
}

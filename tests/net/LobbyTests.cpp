/*
 * Runs a paging lobby against a scripted master server. The public calls hand requests to the
 * lobby's own thread, which calls the do_ methods of TestLobby; those note what they were asked or
 * act on the slots and the room. Answers go back through the rpc_ calls and reach Journal when the
 * test calls processCallbacks(). A test thus has two records to compare: `requests` for what was
 * passed on and `lines` for what the listener heard.
 */
#include "net/lobby/SimplePagingLobby.h"
#include "tests/net/NetTest.h"

#include <future>

namespace net::test {
namespace {

using namespace net::lobby;
using Lines = std::vector<std::string>;

struct TestRoom final : Room {
    explicit TestRoom(std::string name, bool isOurs = false) : name(std::move(name)), isOurs(isOurs) {}
    bool isLocalUserOwner() const override { return isOurs; }
    char const* getDescription() const override { return name.c_str(); }

    std::string name;
    bool isOurs;
};

// Joins a name and its values with spaces. Numbers go through std::to_string, so true is "1" and a
// uint8_t of 1 is "1" and not a character; a null Room* is "nowhere". Other values must convert to
// std::string, so a null text may not be passed.
template <class... Values>
std::string line(char const* name, Values... values) {
    [[maybe_unused]] auto const text = []<class T>(T value) -> std::string {
        if constexpr (std::is_arithmetic_v<T>) {
            return std::to_string(value);
        } else if constexpr (std::is_same_v<T, Room*>) {
            return value ? value->getDescription() : "nowhere";
        } else {
            return value;
        }
    };
    return (std::string(name) + ... + (" " + text(values)));
}

// Has no lock: `lines` is filled from inside processCallbacks(), on the thread that also reads it.
struct Journal final : Listener {
    using Lobby = SimplePagingLobby*;

    void onMasterConnectionBroken(Lobby) override { note("broken"); }
    void onSearchComplete(Lobby, RequestId id, uint8_t slot, int count) override {
        note("found", id, slot, count);
    }
    void onRoomJoinComplete(Lobby, RequestId id, Room* room) override { note("joined", id, room); }
    void onRoomLeaveComplete(Lobby, RequestId id) override { note("left", id); }
    void onRoomInternalUpdate(Lobby, Room* room) override { note("updated", room); }
    void onRoomMessage(Lobby, Room* room, char const* from, char const* text) override {
        note("said", room, from, text);
    }
    void onConnexionComplete(Lobby, RequestId id, uint32_t result) override { note("connected", id, result); }
    void onUserInvitationAccepted(Lobby, RequestId id, bool yes) override { note("accepted", id, yes); }
    void onSendInvitationFinished(Lobby, RequestId id, Room* room) override { note("invited", id, room); }
    void onInvitationQueueNonEmpty(Lobby) override { note("invitations"); }

    void note(char const* name, auto... values) { lines.push_back(line(name, values...)); }

    Lines lines;
};

/// Writes down what it is asked to do; read `requests` only after close().
class TestLobby final : public SimplePagingLobby {
public:
    // Makes two slots, 0 and 1, which is why slot 2 is a bad argument in the tests. start() waits
    // for the constructor's body because the new thread calls the overrides, which use the members
    // below.
    explicit TestLobby(Listener& listener, bool canConnect = true)
        : SimplePagingLobby({thread::Priority::current(), thread::StackSize(65536)}, listener, 2),
          _canConnect(canConnect) {
        start();
    }
    // Stops the thread while the overrides and members still exist; the base destructor would be
    // too late. Closing twice has to work, as some tests have closed the lobby already.
    ~TestLobby() override { close(); }

    using SimplePagingLobby::isAutomaticConnexionAborted;
    using SimplePagingLobby::listenerWrapper;

    // Also lets a test put a room in place with no join request. The old room is handed over, so
    // it lives until the caller is done with it.
    RoomPtr exchangeRoom(RoomPtr other) {
        std::lock_guard const lock(_roomMutex);
        return std::exchange(_room, std::move(other));
    }

    // Pumps the callbacks while it waits, since the journal gets no line without that.
    bool waitForLines(Journal const& journal, size_t count) {
        return waitUntil([&] {
            processCallbacks();
            return journal.lines.size() >= count;
        });
    }

    std::atomic<int> services = 0;
    /// How many long messages the master server has for us.
    std::atomic<int> news = 0;
    Lines requests;

private:
    RoomPtr currentRoom() override {
        std::lock_guard const lock(_roomMutex);
        return _room;
    }
    void abortConnexion() override {}
    bool connectToMaster() override { return _canConnect; }
    void disconnectFromMaster() override { _note("disconnect"); }

    void serviceMaster() override {
        // Signals on each turn, though the listener is to hear "broken" just once.
        if (!_canConnect) {
            signalMasterConnectionFailure();
        }
        // Counted down after the message is handed over, so `news` below its starting value means
        // that one is already waiting for the listener.
        for (; news > 0; --news) {
            listenerWrapper().rpc_onRoomMessage(this, currentRoom(), "foe", std::string(1000, 'x').c_str());
        }
        ++services;
    }

    void do_searchRandomRooms(RequestId id, Answers, uint8_t slot, uint32_t count,
                              char const* filter) override {
        _note("random", id, slot, count, filter);
    }

    void do_searchRooms(RequestId id, Answers answers, uint8_t slot, uint32_t start, uint32_t count,
                        char const* filter) override {
        ResultSlot* const results = lockSlot(slot);
        for (uint32_t i = start; i < start + count; ++i) {
            results->add(cstl::makeRef<TestRoom>(filter + std::to_string(i)));
        }
        unlockSlot(results);
        // The count is read back from the slot, which keeps 128 rooms at most: a search for 200
        // reports 128.
        answers->rpc_onSearchComplete(this, id, slot, static_cast<int>(getSlotRoomCount(slot)));
    }

    void do_joinRoom(RequestId id, Answers answers, RoomPtr target) override {
        // Set before the answer goes out, so a listener that hears of the join finds the room in
        // place.
        exchangeRoom(target);
        answers->rpc_onRoomJoinComplete(this, id, target);
    }

    void do_createAndJoinRoom(RequestId id, Answers, uint32_t players, bool hidden, bool closed,
                              bool autogrant, char const* details) override {
        _note("create", id, players, hidden, closed, autogrant, details);
    }

    // Sends no answer, so "left" in a journal comes from the lobby itself. The returned pointer
    // lives until the whole statement ends, long enough for the room's name to be read.
    void do_leaveRoom(RequestId, Answers) override { _note("leave", exchangeRoom(nullptr).get()); }
    void do_broadcastMessage(char const* text) override {
        listenerWrapper().rpc_onRoomMessage(this, currentRoom(), "me", text);
    }
    void do_makeConnexionToRoomOwner(RequestId id, uint32_t timeout, Answers) override {
        _note("dial", id, timeout);
    }
    void do_makeConnexionListen(RequestId id, uint32_t timeout, Answers) override {
        _note("listen", id, timeout);
    }
    void do_setBasicAttributes(bool hidden, bool closed, bool grant) override {
        _note("set", hidden, closed, grant);
    }
    void do_startSendInvitation(RequestId id, char const* subject, char const* text) override {
        _note("invite", id, subject, text);
    }
    void do_startRecvInvitation(RequestId id) override { _note("await", id); }

    void _note(char const* name, auto... values) { requests.push_back(line(name, values...)); }

    bool const _canConnect;
    std::mutex _roomMutex;
    RoomPtr _room;
};

TEST(Lobby, SearchesJoinsTalksAndLeavesBeforeItDisconnects) {
    Journal journal;
    TestLobby lobby(journal);
    // Offers room10 to room209. The slot keeps the first 128, so index 128 is just past its end
    // and index 2 is room12.
    lobby.searchRooms(1, 10, 200, "room");
    ASSERT_TRUE(lobby.waitForLines(journal, 1));
    EXPECT_EQ(lobby.getSlotRoom(1, 128), nullptr);
    lobby.joinRoom(lobby.getSlotRoom(1, 2));
    // Sent without waiting for the join; the room named in the last line shows that the join was
    // carried out first.
    lobby.sendRoomMessage("hi");
    ASSERT_TRUE(lobby.waitForLines(journal, 3));
    EXPECT_EQ(journal.lines, Lines({"found 0 1 128", "joined 1 room12", "said room12 me hi"}));

    journal.lines.clear();
    lobby.listenerWrapper().rpc_onRoomInternalUpdate(&lobby, lobby.getSlotRoom(1, 2));
    lobby.listenerWrapper().rpc_onUserInvitationAccepted(&lobby, 7, true);
    lobby.listenerWrapper().rpc_onInvitationQueueNonEmpty(&lobby);
    lobby.processCallbacks();
    EXPECT_EQ(journal.lines, Lines({"updated room12", "accepted 7 1", "invitations"}));

    LogCapture log;
    // The lobby is still in room12 and must leave it before it drops the master. Search, join and
    // talk write nothing to `requests`.
    lobby.close();
    EXPECT_EQ(lobby.requests, Lines({"leave room12", "disconnect"}));
    EXPECT_EQ(lobby.getSlotRoomCount(1), 0u);
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "still in room while dtoring"));
}

TEST(Lobby, AJoinedRoomOutlivesTheSlotThatItWasFoundIn) {
    Journal journal;
    TestLobby lobby(journal);
    lobby.searchRooms(1, 0, 2, "old");
    ASSERT_TRUE(lobby.waitForLines(journal, 1));
    lobby.joinRoom(lobby.getSlotRoom(1, 0));
    // Takes "old0" out of slot 1, as clearSlot() does below, so the lobby's own reference has to
    // keep the joined room alive.
    lobby.searchRooms(1, 5, 1, "new");
    ASSERT_TRUE(lobby.waitForLines(journal, 3));
    lobby.clearSlot(1);
    lobby.sendRoomMessage("hi");
    ASSERT_TRUE(lobby.waitForLines(journal, 4));
    // The second search is refused if the first request is quick, and clears the slot all the same.
    EXPECT_THAT(journal.lines, testing::Contains("joined 1 old0"));
    EXPECT_EQ(journal.lines.back(), "said old0 me hi");
}

TEST(Lobby, EachRequestIsPassedOnOrRefusedDependingOnTheRoom) {
    RoomPtr const foreign = cstl::makeRef<TestRoom>("foreign"), ours = cstl::makeRef<TestRoom>("ours", true);
    // The first number is the request's id, in call order: search 0, create 1, await 2, invitation
    // 3, connexion 4, leave 5. Inside a room the first three are refused, and outside one the
    // lobby answers the last three itself. A refused startRecvInvitation() is answered as a failed
    // join.
    Lines const refusedInside{"found 0 0 -1", "joined 1 nowhere", "joined 2 nowhere"};
    // The owner of a room listens and a guest dials. setBasicAttributes() reaches the master for
    // an own room; elsewhere it is dropped without an answer.
    struct Case {
        RoomPtr room;
        Lines requests;
        Lines answers;
    } const cases[] = {
        {nullptr,
         {"random 0 0 5 f", "create 1 4 1 0 1 d", "await 2", "disconnect"},
         {"invited 3 nowhere", "connected 4 0", "left 5"}},
        {foreign, {"invite 3 s t", "dial 4 30", "leave foreign", "disconnect"}, refusedInside},
        {ours, {"invite 3 s t", "listen 4 30", "set 0 1 0", "leave ours", "disconnect"}, refusedInside},
    };
    for (Case const& test : cases) {
        Journal journal;
        TestLobby lobby(journal);
        lobby.exchangeRoom(test.room);
        lobby.searchRandomRooms(0, 5, "f");
        lobby.createAndJoinRoom(4, true, false, true, "d");
        lobby.startRecvInvitation();
        lobby.startSendInvitation("s", "t");
        lobby.abortAutomaticConnexion();
        EXPECT_TRUE(lobby.isAutomaticConnexionAborted());
        lobby.startAutomaticConnexion(30);
        EXPECT_FALSE(lobby.isAutomaticConnexionAborted());
        lobby.setBasicAttributes(false, true, false);
        EXPECT_EQ(lobby.leaveRoom(), 5);
        // Ends the thread before `requests` is read. The answers it left behind are still
        // delivered by processCallbacks() afterwards.
        lobby.close();
        lobby.processCallbacks();
        EXPECT_EQ(lobby.requests, test.requests);
        EXPECT_EQ(journal.lines, test.answers);
    }
}

TEST(Lobby, NewsThatNobodyHasHeardHoldsUpNoEnd) {
    constexpr int newsCount = 60;
    Journal journal;
    TestLobby lobby(journal);
    lobby.news = newsCount;
    lobby.startRecvInvitation();
    ASSERT_TRUE(waitUntil([&] { return lobby.news < newsCount; }));
    // Nobody pumps callbacks meanwhile, so a close() that waited for the listener would not end;
    // run on another thread, that shows as a timeout. `closing` waits for close() when it is
    // destroyed, which happens before the lobby goes.
    auto const closing = std::async(std::launch::async, [&] { lobby.close(); });
    EXPECT_EQ(closing.wait_for(std::chrono::seconds(60)), std::future_status::ready);
    lobby.processCallbacks();
    EXPECT_EQ(journal.lines.size(), size_t{newsCount});
}

TEST(Lobby, AnswersBadArgumentsAndReportsALostMasterOnce) {
    Journal journal;
    TestLobby lobby(journal, false);
    lobby.startRecvInvitation();
    // `services` is raised after the failure was signalled, so "broken" comes before the answers
    // to the requests below.
    ASSERT_TRUE(waitUntil([&] { return lobby.services > 0; }));
    lobby.searchRooms(2, 0, 1, "");
    lobby.joinRoom(nullptr);
    EXPECT_EQ(lobby.lockSlot(2), nullptr);
    EXPECT_EQ(lobby.getSlotRoom(2, 0), nullptr);
    EXPECT_EQ(lobby.getSlotRoomCount(2), 0u);
    lobby.processCallbacks();
    EXPECT_EQ(journal.lines, Lines({"broken", "found 1 2 -1", "joined 2 nowhere"}));
}

} // namespace
} // namespace net::test

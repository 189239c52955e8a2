#pragma once

#include "net/lobby/ListenerWrapper.h"
#include "net/lobby/ResultSlot.h"
#include "net/rpc/groups/DeferredDirectCall.h"
#include "thread/ThreadObject.h"

namespace net::lobby {

/// The frame of a client for a master lobby server, on a thread of its own. A derived class speaks the
/// server's protocol.
///
/// The owner calls start(), makes requests from any thread, and gets the answers in processCallbacks(), each
/// under the id that the request returned. A request that makes no sense in the present state is answered
/// with its failure. The derived class calls close() in its destructor.
class SimplePagingLobby : public thread::ThreadObject, public rpc::Addressable<SimplePagingLobby> {
public:
    /// Objects that the lobby keeps alive for the derived class.
    using KeptObjects = std::array<cstl::RefPtr<cstl::RefObject>, 3>;

    ~SimplePagingLobby() override { close(); }

    /// Lets the thread finish the earlier requests, leave its room and disconnect, and waits for that.
    void close();

    /// Outside a room. A search clears its slot at once.
    RequestId searchRandomRooms(uint8_t slot, uint32_t maxCount, char const* filter);
    RequestId searchRooms(uint8_t slot, uint32_t startIndex, uint32_t maxCount, char const* filter);
    RequestId joinRoom(RoomPtr const& joinTarget);
    RequestId createAndJoinRoom(uint32_t maxPlayers, bool hidden, bool closed, bool autogrant,
                                char const* details);
    RequestId startRecvInvitation();

    /// Inside a room.
    RequestId leaveRoom();
    RequestId startSendInvitation(char const* subject, char const* text);
    RequestId startAutomaticConnexion(uint32_t timeout);
    void abortAutomaticConnexion();
    void sendRoomMessage(char const* text);

    /// For the room's owner.
    void setBasicAttributes(bool hidden, bool closed, bool autogrant);

    /// Runs the listener on the calling thread.
    void processCallbacks() { _callbackGroup.processCalls(); }

    /// These give null or 0, or do nothing, for a slot or room that does not exist.
    ResultSlot* lockSlot(uint8_t slot);
    void unlockSlot(ResultSlot* slot);
    uint32_t getSlotRoomCount(uint8_t slot) const;
    RoomPtr getSlotRoom(uint8_t slot, uint32_t index) const;
    void clearSlot(uint8_t slot);
    void clearAllSlots();

protected:
    using Answers = rpc::RawPointer<ListenerWrapper>;

    /// `listener` must outlive the lobby.
    SimplePagingLobby(thread::ThreadParams const& params, Listener& listener, uint8_t slotCount,
                      KeptObjects keptObjects = {});

    /// Called on any thread. The room is null outside one.
    virtual RoomPtr currentRoom() = 0;
    virtual void abortConnexion() = 0;

    /// Called on the lobby thread; serviceMaster() after each batch of requests and at least once a second.
    virtual bool connectToMaster() = 0;
    virtual void serviceMaster() = 0;
    virtual void disconnectFromMaster() = 0;

    /// The requests, on the lobby thread and in the order in which they were made.
    virtual void do_searchRandomRooms(RequestId id, Answers answers, uint8_t slot, uint32_t maxCount,
                                      char const* filter) = 0;
    virtual void do_searchRooms(RequestId id, Answers answers, uint8_t slot, uint32_t startIndex,
                                uint32_t maxCount, char const* filter) = 0;
    virtual void do_joinRoom(RequestId id, Answers answers, RoomPtr target) = 0;
    virtual void do_createAndJoinRoom(RequestId id, Answers answers, uint32_t maxPlayers, bool hidden,
                                      bool closed, bool autogrant, char const* details) = 0;
    virtual void do_leaveRoom(RequestId id, Answers answers) = 0;
    virtual void do_broadcastMessage(char const* text) = 0;
    virtual void do_makeConnexionToRoomOwner(RequestId id, uint32_t timeout, Answers answers) = 0;
    virtual void do_makeConnexionListen(RequestId id, uint32_t timeout, Answers answers) = 0;
    virtual void do_setBasicAttributes(bool hidden, bool closed, bool autogrant) = 0;
    virtual void do_startSendInvitation(RequestId id, char const* subject, char const* text) = 0;
    virtual void do_startRecvInvitation(RequestId id) = 0;

    /// For news, and for the requests that bring no `answers` with them.
    ListenerWrapper& listenerWrapper() { return _listenerWrapper; }

    /// Tells the listener, the first time only.
    void signalMasterConnectionFailure();

    bool isAutomaticConnexionAborted() const { return _isConnexionAborted; }
    KeptObjects const& keptObjects() const { return _keptObjects; }

private:
    static constexpr size_t callBufferSize = 16384;
    static constexpr uint32_t callbackGroupCapacity = 16;

    void run() final;
    void do_close() { _mustStop = true; }

    RequestId _nextRequestId() { return static_cast<RequestId>(_requestCounter++); }
    ResultSlot* _findSlot(uint8_t slot) const { return slot < _slots.size() ? &_slots[slot] : nullptr; }

    /// Both answer with the failure themselves when they give false.
    bool _maySearch(RequestId id, uint8_t slot);
    bool _mayJoin(RequestId id);

    std::byte _requestBuffer[callBufferSize];
    rpc::groups::DeferredDirectCall _requestGroup{1, _requestBuffer};
    std::byte _callbackBuffer[callBufferSize];
    rpc::groups::DeferredDirectCall _callbackGroup{callbackGroupCapacity, _callbackBuffer};
    ListenerWrapper _listenerWrapper;
    KeptObjects const _keptObjects;
    mem::PoolArray<ResultSlot> _slots;
    std::atomic<uint32_t> _requestCounter = 0;
    std::atomic<bool> _isConnexionAborted = false;
    std::atomic<bool> _isFailureSignalled = false;
    bool _mustStop = false;

    RPC_METHOD(do_close);
    RPC_METHOD(do_searchRandomRooms);
    RPC_METHOD(do_searchRooms);
    RPC_METHOD(do_joinRoom);
    RPC_METHOD(do_createAndJoinRoom);
    RPC_METHOD(do_leaveRoom);
    RPC_METHOD(do_broadcastMessage);
    RPC_METHOD(do_makeConnexionToRoomOwner);
    RPC_METHOD(do_makeConnexionListen);
    RPC_METHOD(do_setBasicAttributes);
    RPC_METHOD(do_startSendInvitation);
    RPC_METHOD(do_startRecvInvitation);
};

} // namespace net::lobby

/*
 * Carries news from the lobby to the listener in two steps. The lobby, or a class derived from it,
 * calls an `rpc_` member, which queues the call in the group this object is attached to.
 * processCallbacks() then runs the private method of the same name, which passes the arguments on
 * to the listener. Nothing is decided or kept here on the way.
 */
#pragma once

#include "net/lobby/Listener.h"
#include "net/lobby/Room.h"
#include "net/rpc/Addressable.h"

namespace net::lobby {

/// The way back from the lobby thread: each `rpc_` call reaches the listener at the owner's next
/// processCallbacks().
class ListenerWrapper final : public rpc::Addressable<ListenerWrapper> {
    using Lobby = rpc::RawPointer<SimplePagingLobby>;

    void onSearchComplete(Lobby lobby, RequestId id, uint8_t slot, int count) {
        _listener.onSearchComplete(lobby, id, slot, count);
    }
    // The RoomPtr parameter holds the room while the listener runs, but the listener gets a plain
    // pointer: one that wants the room for longer must take a RoomPtr of its own. Null, for a
    // failed join, passes through unchanged.
    void onRoomJoinComplete(Lobby lobby, RequestId id, RoomPtr room) {
        _listener.onRoomJoinComplete(lobby, id, room.get());
    }
    void onRoomLeaveComplete(Lobby lobby, RequestId id) { _listener.onRoomLeaveComplete(lobby, id); }
    void onRoomInternalUpdate(Lobby lobby, RoomPtr room) {
        _listener.onRoomInternalUpdate(lobby, room.get());
    }
    void onRoomMessage(Lobby lobby, RoomPtr room, char const* sender, char const* text) {
        _listener.onRoomMessage(lobby, room.get(), sender, text);
    }
    void onConnexionComplete(Lobby lobby, RequestId id, uint32_t result) {
        _listener.onConnexionComplete(lobby, id, result);
    }
    void onSendInvitationFinished(Lobby lobby, RequestId id, RoomPtr room) {
        _listener.onSendInvitationFinished(lobby, id, room.get());
    }
    void onUserInvitationAccepted(Lobby lobby, RequestId id, bool isAccepted) {
        _listener.onUserInvitationAccepted(lobby, id, isAccepted);
    }
    void onInvitationQueueNonEmpty(Lobby lobby) { _listener.onInvitationQueueNonEmpty(lobby); }
    void onMasterConnectionBroken(Lobby lobby) { _listener.onMasterConnectionBroken(lobby); }

    Listener& _listener;

public:
    explicit ListenerWrapper(Listener& listener) : _listener(listener) {}

    RPC_METHOD(onSearchComplete);
    RPC_METHOD(onRoomJoinComplete);
    RPC_METHOD(onRoomLeaveComplete);
    RPC_METHOD(onRoomInternalUpdate);
    RPC_METHOD(onRoomMessage);
    RPC_METHOD(onConnexionComplete);
    RPC_METHOD(onSendInvitationFinished);
    RPC_METHOD(onUserInvitationAccepted);
    RPC_METHOD(onInvitationQueueNonEmpty);
    RPC_METHOD(onMasterConnectionBroken);
};

} // namespace net::lobby

#pragma once

#include <cstdint>

namespace net::lobby {

class Room;
class SimplePagingLobby;

using RequestId = uint16_t;

/// Hears a lobby's answers and news, inside its processCallbacks().
/// A request has failed when its count is -1, its room null or its result 0.
class Listener {
public:
    virtual ~Listener() = default;

    virtual void onMasterConnectionBroken(SimplePagingLobby* lobby) = 0;
    virtual void onSearchComplete(SimplePagingLobby* lobby, RequestId id, uint8_t slot, int count) = 0;
    virtual void onRoomJoinComplete(SimplePagingLobby* lobby, RequestId id, Room* room) = 0;
    virtual void onRoomLeaveComplete(SimplePagingLobby* lobby, RequestId id) = 0;
    virtual void onRoomInternalUpdate(SimplePagingLobby* lobby, Room* room) = 0;
    virtual void onRoomMessage(SimplePagingLobby* lobby, Room* room, char const* sender,
                               char const* text) = 0;
    virtual void onConnexionComplete(SimplePagingLobby* lobby, RequestId id, uint32_t result) = 0;
    virtual void onUserInvitationAccepted(SimplePagingLobby* lobby, RequestId id, bool isAccepted) = 0;
    virtual void onSendInvitationFinished(SimplePagingLobby* lobby, RequestId id, Room* room) = 0;
    virtual void onInvitationQueueNonEmpty(SimplePagingLobby* lobby) = 0;
};

} // namespace net::lobby

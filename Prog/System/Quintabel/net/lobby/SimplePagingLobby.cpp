/*
 * Turns the owner's calls into work for the lobby thread and answers for the listener. A request
 * that expects an answer draws an id, is checked on the calling thread, and then queues either a
 * `do_` call in _requestGroup or its failure in _callbackGroup, through _listenerWrapper. run()
 * empties the first queue between turns of serviceMaster(), and the owner empties the second with
 * processCallbacks(). Both sides share the result slots, each of which has its own lock.
 */
#include "net/lobby/SimplePagingLobby.h"

#include "ovs/Log.h"

namespace net::lobby {
namespace {

constexpr char const* logChannel = "net::lobby::SimplePagingLobby";
constexpr uint32_t serviceIntervalMs = 1000;
constexpr int failedSearchCount = -1;
constexpr uint32_t failedConnexion = 0;

} // namespace

SimplePagingLobby::SimplePagingLobby(thread::ThreadParams const& params, Listener& listener,
                                     uint8_t slotCount, KeptObjects keptObjects)
    : ThreadObject(params, "net::sp-lobby"),
      _listenerWrapper(listener),
      _keptObjects(std::move(keptObjects)),
      _slots(mem::defaultPool(), slotCount) {
    attach(&_requestGroup);
    _listenerWrapper.attach(&_callbackGroup);
}

// Runs twice in a normal destruction, since the base destructor calls it again after the derived
// one. The derived call is the one that counts: run() uses virtual functions that are gone once
// the derived part is destroyed.
void SimplePagingLobby::close() {
    // The thread may have more to tell than the owner, who is here, has left room for.
    rpc::groups::DeferredDirectCall::NoWaitScope const noWait(_callbackGroup);
    // do_close() travels in the request queue, so requests made before it still run, and _mustStop
    // is set and read on the lobby thread alone and needs no atomic. A lobby that was never
    // started has no thread to empty the queue.
    if (getState() == State::Running) {
        rpc_do_close();
    }
    wait();
}

void SimplePagingLobby::run() {
    // A failed connection is reported but doesn't end the thread: requests and serviceMaster() go
    // on until do_close() comes.
    if (!connectToMaster()) {
        OVS_LOG_CRITICAL(logChannel) << "failed to connect to master lobby server";
        signalMasterConnectionFailure();
    }
    while (!_mustStop) {
        if (_requestGroup.waitForCalls(serviceIntervalMs)) {
            _requestGroup.processCalls();
        }
        if (!_mustStop) {
            serviceMaster();
        }
    }
    if (currentRoom()) {
        OVS_LOG_WARNING(logChannel) << "still in room while dtoring";
        // The loop that empties the queue has ended, so the do_leaveRoom() queued here needs a
        // processCalls() of its own, ahead of disconnectFromMaster().
        leaveRoom();
        _requestGroup.processCalls();
    }
    clearAllSlots();
    disconnectFromMaster();
}

void SimplePagingLobby::signalMasterConnectionFailure() {
    if (!_isFailureSignalled.exchange(true)) {
        OVS_LOG_REPORT(logChannel) << "signaling about master connection failure";
        _listenerWrapper.rpc_onMasterConnectionBroken(this);
    }
}

RequestId SimplePagingLobby::searchRandomRooms(uint8_t slot, uint32_t maxCount, char const* filter) {
    OVS_LOG_REPORT(logChannel) << "called searchRandomRooms(destionationSlot=" << unsigned{slot}
                               << ", maxCount=" << maxCount << ", filter=" << filter << ")";
    // Drawn before the checks, so that a refusal can be answered under it. Ids are the low 16 bits
    // of a counter: 0 is a valid id, and after 65535 comes 0 again.
    RequestId const id = _nextRequestId();
    if (_maySearch(id, slot)) {
        rpc_do_searchRandomRooms(id, &_listenerWrapper, slot, maxCount, filter);
    }
    return id;
}

RequestId SimplePagingLobby::searchRooms(uint8_t slot, uint32_t startIndex, uint32_t maxCount,
                                         char const* filter) {
    OVS_LOG_REPORT(logChannel) << "called searchRooms(destionationSlot=" << unsigned{slot}
                               << ", startIndex=" << startIndex << ", maxCount=" << maxCount
                               << ", filter=" << filter << ")";
    RequestId const id = _nextRequestId();
    if (_maySearch(id, slot)) {
        rpc_do_searchRooms(id, &_listenerWrapper, slot, startIndex, maxCount, filter);
    }
    return id;
}

// Empties the slot even when the search is refused, so that old rooms can't pass for its results.
// The room is judged at the time of the call, on the calling thread, not when the request runs.
bool SimplePagingLobby::_maySearch(RequestId id, uint8_t slot) {
    clearSlot(slot);
    if (currentRoom()) {
        OVS_LOG_WARNING(logChannel) << "joined to room - search prohibited";
    } else if (!_findSlot(slot)) {
        // With 4 slots, slot 4 ends here: 4 < 4 fails in _findSlot(), and the listener hears a
        // count of -1.
        OVS_LOG_WARNING(logChannel) << "no such slot - search prohibited";
    } else {
        return true;
    }
    _listenerWrapper.rpc_onSearchComplete(this, id, slot, failedSearchCount);
    return false;
}

RequestId SimplePagingLobby::joinRoom(RoomPtr const& joinTarget) {
    char const* const description = joinTarget ? joinTarget->getDescription() : nullptr;
    OVS_LOG_REPORT(logChannel) << "called joinRoom(joinTarget=" << description << ")";
    RequestId const id = _nextRequestId();
    if (!joinTarget) {
        _listenerWrapper.rpc_onRoomJoinComplete(this, id, nullptr);
    } else if (_mayJoin(id)) {
        rpc_do_joinRoom(id, &_listenerWrapper, joinTarget);
    }
    return id;
}

RequestId SimplePagingLobby::createAndJoinRoom(uint32_t maxPlayers, bool hidden, bool closed, bool autogrant,
                                               char const* details) {
    OVS_LOG_REPORT(logChannel) << "called createAndJoinRoom(maxPlayers=" << maxPlayers << ")";
    RequestId const id = _nextRequestId();
    if (_mayJoin(id)) {
        rpc_do_createAndJoinRoom(id, &_listenerWrapper, maxPlayers, hidden, closed, autogrant, details);
    }
    return id;
}

bool SimplePagingLobby::_mayJoin(RequestId id) {
    if (!currentRoom()) {
        return true;
    }
    OVS_LOG_WARNING(logChannel) << "joined to room - new join prohibited";
    _listenerWrapper.rpc_onRoomJoinComplete(this, id, nullptr);
    return false;
}

RequestId SimplePagingLobby::leaveRoom() {
    OVS_LOG_REPORT(logChannel) << "called leaveRoom()";
    RequestId const id = _nextRequestId();
    // Leaving while outside a room is answered like a leave that worked: onRoomLeaveComplete() has
    // no result to tell them apart.
    if (currentRoom()) {
        rpc_do_leaveRoom(id, &_listenerWrapper);
    } else {
        OVS_LOG_WARNING(logChannel) << "not joined to room";
        _listenerWrapper.rpc_onRoomLeaveComplete(this, id);
    }
    return id;
}

void SimplePagingLobby::sendRoomMessage(char const* text) {
    OVS_LOG_REPORT(logChannel) << "called sendRoomMessage() with text=" << text;
    rpc_do_broadcastMessage(text);
}

RequestId SimplePagingLobby::startSendInvitation(char const* subject, char const* text) {
    OVS_LOG_REPORT(logChannel) << "called startSendInvitation(subj=" << subject << ")";
    RequestId const id = _nextRequestId();
    if (currentRoom()) {
        rpc_do_startSendInvitation(id, subject, text);
    } else {
        OVS_LOG_ERROR(logChannel) << "not joined to room - send invitation prohibited";
        _listenerWrapper.rpc_onSendInvitationFinished(this, id, nullptr);
    }
    return id;
}

RequestId SimplePagingLobby::startRecvInvitation() {
    OVS_LOG_REPORT(logChannel) << "called startRecvInvitation()";
    RequestId const id = _nextRequestId();
    if (currentRoom()) {
        OVS_LOG_ERROR(logChannel) << "joined to room - check invitation prohibited";
        _listenerWrapper.rpc_onRoomJoinComplete(this, id, nullptr);
    } else {
        rpc_do_startRecvInvitation(id);
    }
    return id;
}

RequestId SimplePagingLobby::startAutomaticConnexion(uint32_t timeout) {
    OVS_LOG_REPORT(logChannel) << "called startAutomaticConnexion() with timeout=" << timeout;
    // Cleared here and not on the lobby thread, so that an abort made while the request is still
    // queued isn't wiped out when it starts.
    _isConnexionAborted = false;
    RequestId const id = _nextRequestId();
    RoomPtr const room = currentRoom();
    if (!room) {
        OVS_LOG_WARNING(logChannel) << "not joined to room";
        _listenerWrapper.rpc_onConnexionComplete(this, id, failedConnexion);
    } else if (room->isLocalUserOwner()) {
        rpc_do_makeConnexionListen(id, timeout, &_listenerWrapper);
    } else {
        rpc_do_makeConnexionToRoomOwner(id, timeout, &_listenerWrapper);
    }
    return id;
}

void SimplePagingLobby::abortAutomaticConnexion() {
    OVS_LOG_REPORT(logChannel) << "called abortAutomaticConnexion()";
    // The flag comes first, so that work interrupted by abortConnexion() already finds it set.
    // Neither step is queued, as the lobby thread may be busy with the very connexion that is to
    // stop.
    _isConnexionAborted = true;
    abortConnexion();
}

void SimplePagingLobby::setBasicAttributes(bool hidden, bool closed, bool autogrant) {
    OVS_LOG_REPORT(logChannel) << "called setBasicAttributes() with hidden=" << hidden << " closed=" << closed
                               << " autogrant=" << autogrant;
    RoomPtr const room = currentRoom();
    if (!room) {
        OVS_LOG_WARNING(logChannel) << "not joined to room";
    } else if (!room->isLocalUserOwner()) {
        OVS_LOG_WARNING(logChannel) << "local user is not owner";
    } else {
        rpc_do_setBasicAttributes(hidden, closed, autogrant);
    }
}

// Keep the lock over getSlotRoomCount() and the getSlotRoom() calls that rely on it, or a clear in
// between makes the indexes stale. Other threads wait in add() meanwhile, so hold it briefly, and
// give the result to unlockSlot() on the same thread.
ResultSlot* SimplePagingLobby::lockSlot(uint8_t slot) {
    ResultSlot* const results = _findSlot(slot);
    if (results) {
        results->lock();
    }
    return results;
}

void SimplePagingLobby::unlockSlot(ResultSlot* slot) {
    if (slot) {
        slot->unlock();
    }
}

uint32_t SimplePagingLobby::getSlotRoomCount(uint8_t slot) const {
    ResultSlot const* const results = _findSlot(slot);
    return results ? results->roomCount() : 0;
}

RoomPtr SimplePagingLobby::getSlotRoom(uint8_t slot, uint32_t index) const {
    ResultSlot const* const results = _findSlot(slot);
    return results ? results->room(index) : nullptr;
}

void SimplePagingLobby::clearSlot(uint8_t slot) {
    if (ResultSlot* const results = _findSlot(slot)) {
        results->clear();
    }
}

void SimplePagingLobby::clearAllSlots() {
    for (ResultSlot& slot : _slots) {
        slot.clear();
    }
}

} // namespace net::lobby

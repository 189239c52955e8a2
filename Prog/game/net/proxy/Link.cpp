/*
 * Speaks the traffic proxy's protocol, in which each message is a payload inside a wrapper that
 * names its type by an id. `_open` asks for the tunnel, and incoming wrappers are then dispatched
 * by id. The state begins as Waiting, becomes Connected once the server has named the expected two
 * players, and ends as Closed, which it never leaves. Each change is made under the link's lock,
 * which is kept until the driver has reported it.
 */
#include "game/net/proxy/Link.h"

#include "game/net/proto/ParseMessage.h"
#include "game/net/proxy/Driver.h"
#include "game/net/proxy/WrapMessage.h"
#include "net/core/detail/SendLock.h"
#include "ovs/Log.h"
#include "protocol/traffic_proxy.pb.h"
#include "protocol/wrapper.pb.h"

namespace net::proxy {
namespace {

constexpr char const* logChannel = "net::proxy::Link";

std::unique_ptr<proto::BufferOutputZeroStream> makePingMessage() {
    traffic_proxy::Ping ping;
    ping.set_val(0);
    return wrapMessage(ping, "ping");
}

} // namespace

// The ping is the same each time, so it is encoded once. If that fails the pointer stays null and
// `sendPing` does nothing.
Link::Link(core::Driver& driver) : WrappingLink(driver), _pingMessage(makePingMessage()) {}

Link::~Link() = default;

Driver& Link::_tunnelDriver() const {
    return static_cast<Driver&>(driver());
}

void Link::_open(char const* myId, char const* otherId) {
    {
        thread::ScopedLock const lock(_lock);
        _myId = myId;
        _otherId = otherId;
    }
    traffic_proxy::Create create;
    create.set_myid(myId);
    create.set_otherid(otherId);
    if (!_sendWrapped(create, "create")) {
        disconnect();
    }
    // The lower link may have ended before this one listened to it.
    if (!lower()->isOpen()) {
        onLinkDisconnected(lower().get());
    }
}

void Link::sendPing() {
    if (_pingMessage) {
        lower().send({_pingMessage->bytes()});
    }
}

void Link::_sendData(core::PacketChain const& packet) {
    traffic_proxy::SendData message;
    message.set_id(_myId);
    // Joins the parts of the packet into one field, so that they travel as a single message. One
    // too long for a frame is dropped after its log line, and the tunnel stays up.
    packet.forEachPart([&](cstl::Bytes part) { message.mutable_data()->append(cstl::asText(part)); });
    _sendWrapped(message, "senddata");
}

bool Link::_sendWrapped(google::protobuf::MessageLite const& message, char const* id) {
    auto const wrapped = wrapMessage(message, id);
    if (wrapped) {
        lower().send({wrapped->bytes()});
    }
    return wrapped != nullptr;
}

void Link::onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) {
    wrapper::Wrapper wrapper;
    // A wrapper that is damaged or has an unknown id is skipped, and the link goes on with the
    // next.
    if (!proto::parseMessage(wrapper, bytes)) {
        _logFault(ovs::MSG_ERROR, "Failed to parse wrapped message");
        return;
    }
    std::string const& id = wrapper.id();
    cstl::Bytes const payload = cstl::asBytes(wrapper.data());
    if (id == "senddata") {
        _onSendData(payload);
    } else if (id == "connected") {
        _onConnected(payload);
    } else if (id == "disconnect") {
        _onDisconnect(payload);
    } else if (id == "error") {
        _onError(payload);
    } else if (id != "ping") {
        _logFault(ovs::MSG_ERROR, "Unsupported message type: ", id);
    }
}

void Link::_onSendData(cstl::Bytes payload) {
    traffic_proxy::SendData message;
    if (_parsePayload(message, payload, "senddata")) {
        // The state decides only about the warning; data that arrives in another state is
        // delivered all the same.
        _warnUnlessIn(TunnelState::Connected, "Received data while in state ");
        deliverPackets(cstl::asBytes(message.data()));
    }
}

void Link::_onConnected(cstl::Bytes payload) {
    traffic_proxy::Connected message;
    if (!_parsePayload(message, payload, "connected")) {
        return;
    }
    core::detail::SendLock const lock(_lock);
    // This also holds in a wrong state for as long as the warning may still be logged. A repeated
    // message is therefore handled again until the fault limit is used up.
    if (!_warnUnlessIn(TunnelState::Waiting, "Got connected message while in state: ")) {
        // Each one is an event for the scripts, so a server mustn't go on with them for ever.
        return;
    }
    std::string const& first = message.id1();
    std::string const& second = message.id2();
    // The server may name the players in either order. For a link opened with "a" and "b", the
    // pairs "a", "b" and "b", "a" pass, while "a", "a" does not.
    if (!(first == _myId && second == _otherId) && !(first == _otherId && second == _myId)) {
        OVS_LOG_ERROR(logChannel) << "Connected to the wrong players: " << first << " " << second;
        disconnect();
    } else if (_tunnelState != TunnelState::Closed) {
        _tunnelState = TunnelState::Connected;
        OVS_LOG_REPORT(logChannel) << "Connected " << first << " " << second;
        _tunnelDriver()._settle(&INetEventHandler::onConnected, this);
    }
}

void Link::_onDisconnect(cstl::Bytes payload) {
    // Reported before `disconnect`, so that the handler hears of the server's part ahead of the
    // event for the end of the link.
    _tunnelDriver()._report(&INetEventHandler::onDisconnectedFromServer, this);
    // The link ends whatever the payload says, so one that is damaged only spoils the log line.
    traffic_proxy::Disconnect message;
    proto::parseMessage(message, payload);
    OVS_LOG_REPORT(logChannel) << "Disconnected " << message.id1() << " " << message.id2();
    disconnect();
}

// Raises no event of its own. The handler learns of the error through the end of the link:
// `onConnectFailed` if it was still waiting, `onDisconnected` if it was connected.
void Link::_onError(cstl::Bytes payload) {
    traffic_proxy::ErrorMessage message;
    proto::parseMessage(message, payload);
    _warnUnlessIn(TunnelState::Connected, "Got error message while in state: ");
    OVS_LOG_ERROR(logChannel) << "Received error from server " << message.Code_Name(message.code());
    disconnect();
}

bool Link::_parsePayload(google::protobuf::MessageLite& message, cstl::Bytes payload, char const* id) {
    bool const isParsed = proto::parseMessage(message, payload);
    if (!isParsed) {
        _logFault(ovs::MSG_ERROR, "Failed to parse the payload of ", id);
    }
    return isParsed;
}

bool Link::_warnUnlessIn(TunnelState expected, char const* message) {
    TunnelState const state = _tunnelState;
    // In the expected state `||` stops early, so the fault limit is not consulted.
    return state == expected || _logFault(ovs::MSG_WARNING, message, std::to_string(static_cast<int>(state)));
}

bool Link::_logFault(int level, char const* message, std::string const& detail) {
    bool const mayLog = _faults.mayLog();
    if (mayLog) {
        OVS_LOG(level, logChannel) << message << detail;
    }
    return mayLog;
}

void Link::onLinkDisconnected(core::LinkPtr const& lower) {
    // First, so that the link already reads as closed to whoever hears the event.
    WrappingLink::onLinkDisconnected(lower);

    thread::ScopedLock const lock(_lock);
    // Setting Closed and learning the earlier state are one step, so a second call finds Closed
    // and reports nothing. From Waiting the pending link must be let go as well; from Connected a
    // plain report is enough, since `_settle` has already done that.
    TunnelState const before = _tunnelState.exchange(TunnelState::Closed);
    if (before == TunnelState::Connected) {
        _tunnelDriver()._report(&INetEventHandler::onDisconnected, this);
    } else if (before == TunnelState::Waiting) {
        _tunnelDriver()._settle(&INetEventHandler::onConnectFailed, this);
    }
}

} // namespace net::proxy

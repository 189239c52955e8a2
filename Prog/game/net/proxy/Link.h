#pragma once

#include "net/core/FaultLimit.h"
#include "net/core/detail/WrappingLink.h"

#include <memory>
#include <string>

namespace google::protobuf {
class MessageLite;
}

namespace net::proto {
class BufferOutputZeroStream;
}

namespace net::proxy {

class Driver;

/// The tunnel to the opponent: what is sent on it reaches the opponent's processors, message by message.
/// It talks to the traffic proxy over a framing link. Any thread may send.
class Link final : public core::detail::WrappingLink {
public:
    explicit Link(core::Driver& driver);
    ~Link() override;

    /// Keeps an idle connection alive.
    void sendPing();

private:
    friend class Driver;

    /// The numbers appear in the log.
    enum class TunnelState { Waiting, Connected, Closed };

    /// Asks the server for the tunnel.
    void _open(char const* myId, char const* otherId);
    void _sendData(core::PacketChain const& packet);
    /// False when it is too long.
    bool _sendWrapped(google::protobuf::MessageLite const& message, char const* id);

    void onIncomingPackets(core::LinkPtr const& lower, cstl::Bytes bytes) override;
    void onLinkDisconnected(core::LinkPtr const& lower) override;

    void _onError(cstl::Bytes payload);
    void _onConnected(cstl::Bytes payload);
    void _onDisconnect(cstl::Bytes payload);
    void _onSendData(cstl::Bytes payload);
    bool _parsePayload(google::protobuf::MessageLite& message, cstl::Bytes payload, char const* id);
    /// Both give false once the peer has made too many faults to log.
    bool _warnUnlessIn(TunnelState expected, char const* message);
    bool _logFault(int level, char const* message, std::string const& detail = {});

    Driver& _tunnelDriver() const;

    /// The reader thread's.
    core::FaultLimit _faults;
    std::unique_ptr<proto::BufferOutputZeroStream> const _pingMessage;

    /// Held from a change of the state until the driver has reported it, so that events come once and in
    /// order. The ids are set under it, before anything is sent.
    thread::CriticalSection _lock;
    std::atomic<TunnelState> _tunnelState = TunnelState::Waiting;
    std::string _myId;
    std::string _otherId;
};

} // namespace net::proxy

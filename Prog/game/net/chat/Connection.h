#pragma once

#include "game/net/events/PeerEvents.h"
#include "net/core/Driver.h"
#include "net/core/FaultLimit.h"
#include "thread/ThreadObject.h"

#include <string>

namespace net::chat {

inline constexpr char const* logChannel = "net::chat::Service";

class LuaEventHandler;

/// One attempt to reach the chat server, and the connection that comes of it. It posts "onFailedConnect", or
/// else "onConnected" and in the end "onDisconnect"; its destructor too, unless the last of them has been
/// posted.
///
/// It belongs to the UI thread. The queue and the handler must outlive it.
class Connection final : private core::IncomingPacketsProcessor, private thread::ThreadObject {
public:
    /// Connects in the background to `host`, "name:port", or fails if that is null. `messages` is for what
    /// the server sends.
    Connection(char const* host, EventQueue& events, cstl::RefPtr<PeerEvents> messages,
               LuaEventHandler& scripts);
    ~Connection() override;

    bool isConnecting() const;
    /// Null unless connected.
    core::LinkPtr openLink() const;

private:
    enum class State { Connecting, Open, Over };

    void run() override;
    /// False when the link has ended already.
    bool _open();
    void _end();

    void onIncomingPackets(core::LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(core::LinkPtr const&) override { _end(); }

    std::string const _host;
    EventQueue& _events;
    LuaEventHandler& _scripts;
    cstl::RefPtr<PeerEvents> const _messages;
    core::DriverPtr const _driver;
    /// The reader thread's.
    core::FaultLimit _faults;
    /// The connecting thread's until the connection is open, and after that thread's end.
    core::LinkPtr _link;

    /// Held from a change of the state until its event is posted, so that events come once and in order.
    mutable thread::CriticalSection _lock;
    State _state = State::Connecting;
};

} // namespace net::chat

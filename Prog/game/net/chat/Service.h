#pragma once

#include "game/net/chat/Connection.h"
#include "game/net/chat/LuaEventHandler.h"

#include <memory>
#include <optional>

namespace google::protobuf {
class MessageLite;
}

namespace net::chat {

/// The scripts' way to the chat server, one connection at a time. It carries their messages, each under an id
/// of their choice, and knows nothing of their meaning. Its events wait until the scripts ask for them.
///
/// It belongs to the UI thread. A listener may destroy it, which drops the events that are still waiting.
class Service final {
public:
    /// `host` is "name:port". With a null one every connect fails.
    explicit Service(char const* host) : _host(host ? host : "") {}
    ~Service();

    /// Connects in the background, and raises "onConnected" or "onFailedConnect". It does nothing while an
    /// earlier attempt runs, and fails while connected.
    void connect();

    bool isConnected() const { return static_cast<bool>(_openLink()); }

    /// Raises "onDisconnect", as the loss of the connection does, and drops the messages that the scripts
    /// haven't heard yet. An attempt to connect is called off, and raises "onFailedConnect".
    void disconnect();

    /// False without a connection or a message, and for one that is too long. A null id is empty.
    bool sendMessage(google::protobuf::MessageLite const* message, char const* id);

    /// Calls the listeners of the events that have come by now, in order. Does nothing inside a listener.
    void processReceivedMessages();

    LuaEventHandler* getLuaEventHandler() { return &_scripts; }

private:
    /// Null unless connected.
    core::LinkPtr _openLink() const { return _connection ? _connection->openLink() : nullptr; }

    std::string const _host;
    LuaEventHandler _scripts;
    /// A delivery holds it too, in case a listener destroys the service.
    std::shared_ptr<EventQueue> const _events = std::make_shared<EventQueue>();
    /// Those since the last `disconnect`, maybe of several connections.
    cstl::RefPtr<PeerEvents> _messages{new PeerEvents(*_events)};
    /// The latest, which may be over.
    std::optional<Connection> _connection;
};

} // namespace net::chat

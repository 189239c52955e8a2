#pragma once

#include "cstl/StringDC.h"
#include "net/core/Driver.h"
#include "net/core/FaultLimit.h"
#include "thread/CriticalSection.h"

#include <memory>

namespace google::protobuf {
class MessageLite;
}

namespace net::chat {

class LuaEventHandler;

/// One connection to the chat server. It carries the scripts' messages, each under an id of their choice, and
/// knows nothing of their meaning. Its events wait until the scripts ask for them.
///
/// It belongs to the UI thread. A listener may destroy it, which drops the events that are still waiting.
class Service final : private core::IncomingPacketsProcessor {
public:
    /// Each service queues its events in a group of its own. The newest one's goes by this name.
    static constexpr char const* deferredGroupName = "luaChatDeferred";

    /// `host` is "name:port". With a null one every connect fails.
    explicit Service(char const* host);
    ~Service() override;

    /// Connects in the background, and raises "onConnected" or "onFailedConnect". It does nothing while an
    /// earlier attempt runs, and fails while connected.
    void connect();

    bool isConnected() const { return static_cast<bool>(_openLink()); }

    /// Raises "onDisconnect", as the loss of the connection does.
    void disconnect();

    /// False without a connection or a message, and for one that is too long. A null id is empty.
    bool sendMessage(google::protobuf::MessageLite const* message, char const* id);

    /// Calls the listeners of the waiting events, in order. Does nothing inside a listener.
    void processReceivedMessages();

    LuaEventHandler* getLuaEventHandler() const;

private:
    class ConnectThreadObject;
    struct Inbox;

    void doConnect();
    /// False when the link has ended already.
    bool _adopt(core::LinkPtr const& link);

    /// Whether there is no link, and the loss of the last one has been posted.
    bool _isIdle() const;
    /// Null unless connected.
    core::LinkPtr _openLink() const;

    void onIncomingPackets(core::LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(core::LinkPtr const& link) override;

    cstl::StringDC<char> const _host;
    cstl::RefPtr<Inbox> const _inbox;
    core::DriverPtr const _driver;
    std::unique_ptr<ConnectThreadObject> _connectThread;
    /// The reader thread's.
    core::FaultLimit _faults;

    /// Held from a change of the next two until its event is posted, so that events come once and in order.
    mutable thread::CriticalSection _lock;
    core::LinkPtr _link;
    bool _isConnecting = false;
};

} // namespace net::chat

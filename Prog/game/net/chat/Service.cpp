/*
 * Keeps at most one connection for the scripts, and queues what it reports until
 * `processReceivedMessages` runs it.
 */
#include "game/net/chat/Service.h"

#include "game/net/proxy/WrapMessage.h"
#include "ovs/Log.h"

namespace net::chat {

Service::~Service() {
    // Closing comes first: `_connection` is destroyed after this body and may still post its end,
    // which a closed queue drops.
    _events->close();
    cstl::notifyDestroyed(&_scripts);
}

void Service::connect() {
    if (_connection && _connection->isConnecting()) {
        return;
    }
    if (isConnected()) {
        OVS_LOG_REPORT(logChannel) << "Failed to create link to " << _host;
        // Posted rather than raised, so the listener runs from `processReceivedMessages` and not
        // inside `connect`.
        _events->post([this] { _scripts.onFailedConnect(); });
        return;
    }
    _connection.emplace(_host.c_str(), *_events, _messages, _scripts);
}

void Service::disconnect() {
    if (_connection) {
        _messages->drop();
        _connection.reset();
        _messages = new PeerEvents(*_events);
    }
}

bool Service::sendMessage(google::protobuf::MessageLite const* message, char const* id) {
    core::LinkPtr const link = _openLink();
    auto const wrapped = link && message ? proxy::wrapMessage(*message, id ? id : "") : nullptr;
    if (wrapped) {
        link->send(wrapped->bytes());
    }
    return wrapped != nullptr;
}

void Service::processReceivedMessages() {
    std::shared_ptr<EventQueue> const events = _events;
    events->deliver();
}

} // namespace net::chat

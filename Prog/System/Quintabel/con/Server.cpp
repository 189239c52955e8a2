/*
 * Accepts clients into a fixed set of slots and passes their messages on under the slot's index.
 * The driver announces new links through `onIncomingLink`, which fills a free slot; from then on
 * the slot itself hears the link and calls the server back. A slot is emptied by `disconnect` or
 * by the link's own end, and its index can then go to another client.
 */
#include "con/Server.h"

#include "net/core/drivers/PosixTcp.h"
#include "net/core/ext/Interfaces.h"
#include "ovs/Log.h"

#include <algorithm>

namespace con {
namespace {

using namespace net::core;

constexpr uint32_t defaultBufferSize = 1024;

} // namespace

SERVER::SERVER(ConnectionInfo const& info) : Handle(info, ConnectionInfo::Server) {
    if (!_mayConnect()) {
        return;
    }
    if (!(_info.flags & ConnectionInfo::HasBufferSize) || _info.bufferSize == 0) {
        _info.flags |= ConnectionInfo::HasBufferSize;
        _info.bufferSize = defaultBufferSize;
    }
    // Done before `addProcessor`, since a slot uses its index and server as soon as it has a link.
    for (int index = 0; index < maxClients; ++index) {
        _clients[index].index = index;
        _clients[index].server = this;
    }

    DriverPtr const stream =
        drivers::createPosixTcpServer(/*threaded=*/true, maxClients, info.port, /*bufferSize=*/0,
                                      /*noDelay=*/false, getDefaultPool());
    _driver = wrapForCapabilities(stream, kCapBoundaries, maxClients, getDefaultPool());
    if (!_driver) {
        OVS_LOG_ERROR("con::ServerLinked") << "Failed to create network driver";
        return;
    }
    _info.port = _driver->asLinksEmittingDriver()->getLocalPort();
    _source().addProcessor(this);
}

void SERVER::close() {
    if (_driver) {
        // Taken off first, so that no new link can fill a slot that the loop has already emptied.
        _source().removeProcessor(this);
        for (int index = 0; index < maxClients; ++index) {
            disconnect(index);
        }
        _driver = nullptr;
    }
}

IncomingLinksSource& SERVER::_source() const {
    return *_driver->asLinksEmittingDriver()->getIncomingLinksSource();
}

Result SERVER::setAccepting(bool isAccepting) {
    // Affects only links yet to come; clients already in a slot stay.
    _isAccepting = isAccepting;
    return Done;
}

bool SERVER::hasClients() const {
    // Asks the link itself, since a slot may still hold one that has closed.
    return std::ranges::any_of(_clients, [](CLNT_INFO const& client) { return client.link.isOpen(); });
}

Result SERVER::send(int index, cstl::Bytes message) {
    return _isIndex(index) ? _clients[index].link.send(message) : BadIndex;
}

Result SERVER::broadcast(cstl::Bytes message) {
    Result result = NoClients;
    for (CLNT_INFO& client : _clients) {
        // One success is enough: nine empty slots and one open client give `Done`.
        result = client.link.send(message) == Done ? Done : result;
    }
    return result;
}

Result SERVER::disconnect(int index) {
    if (!_isIndex(index)) {
        return BadIndex;
    }
    // An empty slot is left as it is and also gives `Done`.
    _clients[index].link.drop(_clients[index]);
    return Done;
}

// Only this thread fills slots, so one that is found free stays so.
void SERVER::onIncomingLink(IncomingLinksSource*, LinkPtr const& link) {
    CLNT_INFO* const client =
        std::ranges::find_if(_clients, [](CLNT_INFO const& slot) { return !slot.link.get(); });
    if (_isAccepting && client != std::end(_clients)) {
        link->addProcessor(client);
        client->link.exchange(link);
        // The slot holds the link by now, so an override can already send to this index.
        onClientConnected(client->info, client->index);
    }
}

// A last call from a link that is just being dropped must not count for the slot's next client.
void SERVER::CLNT_INFO::onIncomingPackets(LinkPtr const& from, cstl::Bytes message) {
    if (from == link.get()) {
        server->onReceive(message, index);
    }
}

void SERVER::CLNT_INFO::onLinkDisconnected(LinkPtr const& from) {
    if (from == link.get()) {
        // Makes the slot free again for `onIncomingLink`, which looks for a null link.
        link.drop(*this);
    }
}

} // namespace con

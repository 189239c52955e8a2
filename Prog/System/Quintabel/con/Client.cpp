/*
 * Connects to one server at a time over a TCP driver made in the constructor. `connect` ends the
 * present link, opens and stores a new one, reports through `onConnected` and only then starts
 * receiving. `disconnect` lets the link report its end, whereas `close` silences it first and
 * gives up the driver, after which `connect` refuses.
 */
#include "con/Client.h"

#include "net/core/drivers/PosixTcp.h"
#include "net/core/ext/Interfaces.h"
#include "ovs/Log.h"

#include <cstring>
#include <string>

namespace con {
namespace {

using namespace net::core;

constexpr uint32_t linkCount = 4;

} // namespace

CLIENT::CLIENT(ConnectionInfo const& info) : Handle(info, ConnectionInfo::Client) {
    if (!_mayConnect()) {
        return;
    }
    DriverPtr const stream =
        drivers::createPosixTcpClient(/*threaded=*/true, linkCount, info.port, /*bufferSize=*/0,
                                      /*noDelay=*/false, getDefaultPool());
    _driver = wrapForCapabilities(stream, kCapBoundaries, linkCount, getDefaultPool());
    if (!_driver) {
        OVS_LOG_ERROR("con::ClientLinked") << "Failed to create network driver";
    }
}

void CLIENT::close() {
    _link.drop(*this);
    _driver = nullptr;
}

bool CLIENT::connect(ConnectionInfo const* target) {
    target = target ? target : &_info;
    bool const namesAServer = (target->flags & ConnectionInfo::HasPort) &&
                              (target->flags & (ConnectionInfo::HasHostName | ConnectionInfo::HasAddress));
    // Checked before the present link is given up, so an unusable target leaves it standing.
    if (!isReady() || !namesAServer) {
        return false;
    }
    disconnect();
    LinkPtr const link = _openLink(*target);
    if (link) {
        // Stored before `onConnected`, so that an override can send at once.
        _link.exchange(link);
        link->attachProcessor(this);
    }
    onConnected(static_cast<bool>(link));
    if (link) {
        // Only now, or an end that is on its way already could be heard before the start.
        link->startReceiving();
    }
    return static_cast<bool>(link);
}

LinkPtr CLIENT::_openLink(ConnectionInfo const& target) const {
    // A host name wins over an address when both are flagged.
    if (!(target.flags & ConnectionInfo::HasHostName)) {
        return _driver->asIPv4Driver()->connect(target.address, target.port);
    }
    // `strnlen` stops at the end of the array, as a name that fills it has no terminator.
    std::string address(target.hostName, strnlen(target.hostName, sizeof(target.hostName)));
    // With port 80, `host` becomes `host:80`, while `host:81` keeps its own port.
    if (address.find(':') == address.npos) {
        address += ":" + std::to_string(target.port);
    }
    return _driver->asStringAddressableDriver()->connect(address.c_str());
}

Result CLIENT::disconnect() {
    // An open link tells `onLinkDisconnected`, exactly once even if the peer closes at the same moment.
    if (LinkPtr const link = _link.get()) {
        link->disconnect();
    }
    _link.drop(*this);
    return Done;
}

} // namespace con

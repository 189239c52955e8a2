/*
 * Listens for a TCP client and sends it the model tree. The constructor opens the driver and
 * subscribes to its source of incoming links; update() polls that source, and a link that arrives
 * while no connection is open goes to the base class and is sent the tree. If the driver can't be
 * created, the source stays null and the object lives on without listening.
 */
#include "game/model/RemoteSyncServer.h"

#include "net/core/drivers/PosixTcp.h"
#include "net/core/ext/Interfaces.h"
#include "ovs/Log.h"

namespace model {
namespace {

constexpr char const* serverChannel = "model::RemoteSyncServer";
constexpr size_t addressTextSize = 1024;

/// The client's link, and one on which to turn another away.
constexpr uint32_t linkCount = 2;

} // namespace

RemoteSyncServer::RemoteSyncServer(Manager* manager, uint16_t port)
    : RemoteSyncBase(manager, NodeSync::Role::Server) {
    OVS_LOG_REPORT(serverChannel) << "creating server driver with listening port: " << port;
    _setDriver(net::core::drivers::createPosixTcpServer(/*threaded=*/false, linkCount, port, /*bufferSize=*/0,
                                                        /*noDelay=*/true, mem::defaultPool()),
               linkCount);
    if (!_getDriver()) {
        OVS_LOG_CRITICAL(serverChannel) << "failed to create server driver";
        return;
    }
    _source = _getDriver()->asLinksEmittingDriver()->getIncomingLinksSource();
    _source->addProcessor(this);
}

RemoteSyncServer::~RemoteSyncServer() {
    if (_source) {
        // A null source means that the constructor gave up before registering, so there is nothing
        // to undo.
        _source->removeProcessor(this);
    }
}

uint16_t RemoteSyncServer::getPort() const {
    return _getDriver() ? _getDriver()->asLinksEmittingDriver()->getLocalPort() : 0;
}

void RemoteSyncServer::update(float dt) {
    if (_source) {
        _source->pollIncomingLinks();
    }
    RemoteSyncBase::update(dt);
}

void RemoteSyncServer::onIncomingLink(net::core::IncomingLinksSource*, net::core::LinkPtr const& link) {
    char address[addressTextSize] = "";
    link->describe(address, sizeof(address));
    OVS_LOG_REPORT(serverChannel) << "incoming link from: " << address;
    // Tested before the link is opened, so that a second client can't displace the one being
    // served.
    if (isConnected()) {
        OVS_LOG_ERROR(serverChannel) << "incoming link rejected because we already having one";
        return;
    }
    _openConnection(link);
    _sendTree();
}

} // namespace model

#include "game/model/RemoteSyncClient.h"

#include "net/core/drivers/PosixTcp.h"
#include "net/core/ext/Interfaces.h"
#include "ovs/Log.h"

namespace model {
namespace {

constexpr char const* clientChannel = "model::RemoteSyncClient";
constexpr uint32_t linkCount = 1;

} // namespace

RemoteSyncClient::RemoteSyncClient(Manager* manager) : RemoteSyncBase(manager, NodeSync::Role::Client) {
    OVS_LOG_REPORT(clientChannel) << "creating client driver with default destination port: " << syncPort;
    _setDriver(net::core::drivers::createPosixTcpClient(/*threaded=*/false, linkCount, syncPort,
                                                        /*bufferSize=*/0,
                                                        /*noDelay=*/true, mem::defaultPool()),
               linkCount);
    if (!_getDriver()) {
        OVS_LOG_ERROR(clientChannel) << "failed to create client driver";
    }
}

void RemoteSyncClient::connect(char const* address) {
    OVS_LOG_REPORT(clientChannel) << "initializing link to: " << address;
    if (!_getDriver()) {
        OVS_LOG_ERROR(clientChannel) << "cannot initialize link because of failed init";
    } else if (isConnected()) {
        OVS_LOG_ERROR(clientChannel) << "rejected connection initializing, while already having one";
    } else if (net::core::LinkPtr const link = _getDriver()->asStringAddressableDriver()->connect(address)) {
        _openConnection(link);
    } else {
        OVS_LOG_WARNING(clientChannel) << "failed to establish client link";
    }
}

} // namespace model

#include "game/model/RemoteSyncBase.h"

#include "game/model/Manager.h"
#include "net/rpc/groups/ViaSingleLink.h"

namespace model {

struct RemoteSyncBase::Connection {
    Connection(net::core::LinkPtr const& link, BaseNode* root, NodeSync::Role role)
        : group(/*capacity=*/1, link, /*withChecks=*/true), nodeSync(root, &group, role) {}

    net::rpc::groups::ViaSingleLink group;
    NodeSync nodeSync;
};

RemoteSyncBase::RemoteSyncBase(Manager* manager, NodeSync::Role role) : _manager(manager), _role(role) {}

RemoteSyncBase::~RemoteSyncBase() = default;

void RemoteSyncBase::update(float) {
    if (_driver) {
        _driver->update();
    }
    if (_connection && !_connection->group.link()->isOpen()) {
        _connection.reset();
    }
}

void RemoteSyncBase::_setDriver(net::core::DriverPtr stream, uint32_t linkCount) {
    _driver =
        wrapForCapabilities(std::move(stream), net::core::kCapBoundaries, linkCount, mem::defaultPool());
}

void RemoteSyncBase::_openConnection(net::core::LinkPtr const& link) {
    _connection = mem::makeOwned<Connection>(pool(), link, _manager->getRoot(), _role);
}

void RemoteSyncBase::_sendTree() {
    if (_connection) {
        _connection->nodeSync.sendTree(nullptr);
    }
}

} // namespace model

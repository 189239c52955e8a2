#pragma once

#include "game/model/NodeSync.h"
#include "mem/Owned.h"
#include "net/core/Driver.h"
#include "net/core/Link.h"

namespace model {

class Manager;

/// One end of a TCP connection that keeps two data models in step. It has no thread: its owner calls `update`
/// on the UI thread, and the peer's changes are applied there. The game starts neither end.
class RemoteSyncBase {
public:
    static constexpr uint16_t syncPort = 10444;

    virtual ~RemoteSyncBase();

    virtual void update(float dt);
    bool isConnected() const { return _connection != nullptr; }

protected:
    RemoteSyncBase(Manager* manager, NodeSync::Role role);

    /// Keeps `stream`, which may be null, with message boundaries added.
    void _setDriver(net::core::DriverPtr stream, uint32_t linkCount);
    net::core::DriverPtr const& _getDriver() const { return _driver; }

    /// Stays idle when the model's pool is exhausted.
    void _openConnection(net::core::LinkPtr const& link);
    void _sendTree();

private:
    struct Connection;

    Manager* _manager;
    NodeSync::Role const _role;
    net::core::DriverPtr _driver;
    mem::Owned<Connection> _connection;
};

} // namespace model

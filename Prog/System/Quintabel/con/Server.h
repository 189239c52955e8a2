#pragma once

#include "con/GuardedLink.h"
#include "con/System.h"
#include "net/core/Driver.h"
#include "net/core/IncomingLinksSource.h"

namespace con {

/// Serves up to ten CLIENTs, which it knows by their index. It turns everybody away until `setAccepting`. Any
/// thread may send and disconnect.
class SERVER : public Handle, private net::core::IncomingLinksProcessor {
public:
    static constexpr int maxClients = 10;

    /// For port 0 the system picks a free one, which `info` then has.
    explicit SERVER(ConnectionInfo const& info);
    ~SERVER() override { SERVER::close(); }

    bool isReady() const { return static_cast<bool>(_driver); }
    Result setAccepting(bool isAccepting);

    /// Null for an index out of range.
    ConnectionInfo const* clientInfo(int index) const {
        return _isIndex(index) ? &_clients[index].info : nullptr;
    }
    bool hasClients() const;

    Result send(int index, cstl::Bytes message);
    Result broadcast(cstl::Bytes message);
    Result disconnect(int index);
    void close() final;

    // The network's threads do all the work, so these have none.
    void pump() {}
    virtual void update() {}

protected:
    virtual void onClientConnected(ConnectionInfo const& client, int index) = 0;
    virtual void onReceive(cstl::Bytes message, int index) = 0;

    /// Nothing calls it: a client that goes just frees its index.
    virtual void onClientDisconnected(int /*index*/) {}

private:
    struct CLNT_INFO final : net::core::IncomingPacketsProcessor {
        void onIncomingPackets(net::core::LinkPtr const& from, cstl::Bytes message) override;
        void onLinkDisconnected(net::core::LinkPtr const& from) override;

        GuardedLink link;
        ConnectionInfo info{.role = ConnectionInfo::Client};
        int index = 0;
        SERVER* server = nullptr;
    };

    static bool _isIndex(int index) { return index >= 0 && index < maxClients; }
    net::core::IncomingLinksSource& _source() const;

    void onIncomingLink(net::core::IncomingLinksSource*, net::core::LinkPtr const& link) final;

    std::atomic<bool> _isAccepting = false;
    CLNT_INFO _clients[maxClients];
    net::core::DriverPtr _driver;
};

} // namespace con

#pragma once

#include "con/GuardedLink.h"
#include "con/System.h"
#include "net/core/Driver.h"

namespace con {

/// One end of a TCP connection that carries whole messages. Any thread may send; the rest is for its owner's
/// thread.
class CLIENT : public Handle, private net::core::IncomingPacketsProcessor {
public:
    explicit CLIENT(ConnectionInfo const& info);
    ~CLIENT() override { CLIENT::close(); }

    bool isReady() const { return static_cast<bool>(_driver); }

    /// Leaves the present server for the one in `target` or, for null, in the record that it was made from.
    /// Blocks.
    bool connect(ConnectionInfo const* target = nullptr);

    /// This kind of connection can't be taken up again.
    bool reconnect(ConnectionInfo const*) { return false; }

    Result send(cstl::Bytes message) { return _link.send(message); }
    Result disconnect();
    void close() final;

protected:
    virtual void onReceive(cstl::Bytes message) = 0;
    virtual void onConnected(bool /*success*/) {}
    virtual void onDisconnected() {}

private:
    void onIncomingPackets(net::core::LinkPtr const&, cstl::Bytes message) final { onReceive(message); }
    void onLinkDisconnected(net::core::LinkPtr const&) final { onDisconnected(); }

    net::core::LinkPtr _openLink(ConnectionInfo const& target) const;

    net::core::DriverPtr _driver;
    GuardedLink _link;
};

} // namespace con

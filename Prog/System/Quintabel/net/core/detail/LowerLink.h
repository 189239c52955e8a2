#pragma once

#include "net/core/Link.h"
#include "net/core/PacketChain.h"

namespace net::core::detail {

/// A layer's hold on the link below one of its own. It passes that link's events to the layer's handler, each
/// inside a visit to the upper link; so the handler never runs on a link that is being reset.
class LowerLink final : private IncomingPacketsProcessor {
public:
    LowerLink(Link& upper, IncomingPacketsProcessor& handler) : _upper(upper), _handler(handler) {}
    ~LowerLink() override { detach(); }

    /// Takes a use of `link`. Nothing is passed on before listen().
    void hold(LinkPtr link) { _link = std::move(link); }

    /// False when the lower link has no room for another processor.
    bool listen() { return _link->attachProcessor(this); }

    /// Stops listening and gives the use back.
    void detach();

    /// Valid for whoever holds a use of the upper link.
    LinkPtr const& get() const { return _link; }
    Link* operator->() const { return _link.get(); }

    void send(PacketChain const& packet) const;

private:
    void onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(LinkPtr const& link) override;

    Link& _upper;
    IncomingPacketsProcessor& _handler;
    LinkPtr _link;
};

} // namespace net::core::detail

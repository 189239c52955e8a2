#pragma once

#include "net/core/detail/ContainedGenericLink.h"
#include "net/core/detail/LowerLink.h"

namespace net::core::detail {

/// A link of a layer, on top of one link of the wrapped driver.
///
/// A derived class implements onIncomingPackets() for the lower link's packets and passes on what it makes of
/// them with deliverPackets(). The link is kept in use during that call.
class WrappingLink : public ContainedGenericLink, public IncomingPacketsProcessor {
public:
    void disconnect() override { _lower->disconnect(); }
    int describe(char* text, size_t size) const override { return _lower->describe(text, size); }
    bool canSendAtOnce() const override { return _lower->canSendAtOnce(); }
    void startReceiving() override { _lower->startReceiving(); }

    /// Takes over the lower link's end state and tells the processors, once.
    void onLinkDisconnected(LinkPtr const& lower) override;

    /// Sets a claimed link up. False when `lower` has no room for another processor.
    bool attach(LinkPtr const& lower);

    LowerLink const& lower() const { return _lower; }

protected:
    explicit WrappingLink(Driver& driver) : ContainedGenericLink(driver), _lower(*this, *this) {}

    /// Hooks for what a derived link keeps for each connection. No delivery runs during either.
    /// When onAttach() runs the lower link is held, and the state is still `Claimed`.
    virtual void onAttach() {}
    virtual void onReset() {}

private:
    void reset() final;

    LowerLink _lower;
};

} // namespace net::core::detail

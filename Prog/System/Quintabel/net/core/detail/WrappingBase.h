#pragma once

#include "net/core/Driver.h"
#include "net/core/detail/GenericIncomingLinksSource.h"

namespace net::core::detail {

/// A layer on top of a whole driver. It has the abilities of that driver, and wraps every link that is opened
/// through it or comes in. Derive from WrappingBaseWithLinks.
class WrappingBase : public Driver,
                     public ext::BroadcastDriver,
                     public ext::IPv4Driver,
                     public ext::StringAddressableDriver,
                     public ext::LinksEmittingDriver,
                     public ext::WrappingDriver,
                     public GenericIncomingLinksSource,
                     private IncomingLinksProcessor {
public:
    void update() override;
    thread::CriticalSection* deliveryLock() override { return _lower->deliveryLock(); }

    ext::BroadcastDriver* asBroadcastDriver() override;
    ext::StringAddressableDriver* asStringAddressableDriver() override;
    ext::IPv4Driver* asIPv4Driver() override;
    ext::LinksEmittingDriver* asLinksEmittingDriver() override;
    ext::WrappingDriver* asWrappingDriver() override { return this; }

    LinkPtr createBroadcastLink() override;
    LinkPtr connect(char const* address) override;
    LinkPtr connect(uint32_t address, uint16_t port) override;
    void cancelConnects() override;
    uint32_t getLocalAddress(LinkPtr const& link) override;

    IncomingLinksSource* getIncomingLinksSource() override { return this; }
    uint16_t getLocalPort() override;
    void pollIncomingLinks() override;

    LinkPtr unwrap(LinkPtr const& upper) override;
    Driver* getWrappedDriver() override { return _lower.get(); }

protected:
    WrappingBase(DriverPtr lower, uint32_t capabilities, mem::PoolPtr const& pool);

    /// Points each of `targets` at its lower link and sends `packet` through the wrapped driver.
    void sendBelow(SendTargetList* targets, PacketChain const& packet);

    void shutDown() override;

private:
    void onIncomingLink(IncomingLinksSource* source, LinkPtr const& link) override;

    /// The layer listens for the lower driver's links only while somebody listens to it.
    void onProcessorsPresent(bool arePresent) override;

    DriverPtr const _lower;
};

} // namespace net::core::detail

#pragma once

#include "net/core/Driver.h"
#include "net/core/detail/GenericLink.h"
#include "net/core/detail/LowerLink.h"

namespace net::core::detail {

/// A layer on top of one link rather than a whole driver. It has one link of its own, which shares the lower
/// link's state, and it lives for as long as that is in use.
///
/// A derived class implements send() and, for the lower link's packets, onIncomingPackets(). The own link is
/// kept in use during that call.
class GenericLightweight : public Driver, public IncomingPacketsProcessor, public ext::WrappingDriver {
public:
    /// Makes a T from `lower`, `args` and `pool`, and gives its link. Null without memory or `lower`, and
    /// when that has no room for another processor.
    template <class T, class... Args>
    static LinkPtr createLink(mem::PoolPtr const& pool, LinkPtr const& lower, Args&&... args) {
        cstl::RefPtr<GenericLightweight> const driver =
            lower ? create<T>(pool, lower, std::forward<Args>(args)...) : nullptr;
        LinkPtr const link = driver ? &driver->_ownLink : nullptr;
        return link && driver->_lower.listen() ? link : nullptr;
    }

    void update() override;
    thread::CriticalSection* deliveryLock() override { return _lower->driver().deliveryLock(); }
    ext::WrappingDriver* asWrappingDriver() override { return this; }

    LinkPtr wrap(LinkPtr const&) override { return nullptr; }
    LinkPtr unwrap(LinkPtr const& upper) override { return upper == &_ownLink ? _lower.get() : nullptr; }

    /// Null once the own link has lost its last use.
    Driver* getWrappedDriver() override;

protected:
    /// The capabilities are those of the lower link's driver and `addedCapabilities`.
    GenericLightweight(LinkPtr const& lower, uint32_t addedCapabilities, mem::PoolPtr const& pool);

    GenericLink& ownLink() { return _ownLink; }
    LowerLink const& lower() const { return _lower; }

    /// Called when the own link's last use is about to end. Its processors can still be reached.
    virtual void onRetire() {}

private:
    class OwnLink final : public GenericLink {
    public:
        explicit OwnLink(GenericLightweight& owner) : GenericLink(owner), _owner(owner) {}

        LinkState state() const override { return _owner._lower->state(); }
        void disconnect() override { _owner._lower->disconnect(); }
        int describe(char* text, size_t size) const override { return _owner._lower->describe(text, size); }
        bool canSendAtOnce() const override { return _owner._lower->canSendAtOnce(); }
        void startReceiving() override { _owner._lower->startReceiving(); }

    private:
        void retire() override { _owner.onRetire(); }
        void reset() override { _owner._lower.detach(); }

        GenericLightweight& _owner;
    };

    void onLinkDisconnected(LinkPtr const&) override { _ownLink.notifyDisconnected(); }

    OwnLink _ownLink;
    LowerLink _lower;
};

} // namespace net::core::detail

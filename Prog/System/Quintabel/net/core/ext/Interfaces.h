#pragma once

#include "net/core/IncomingLinksSource.h"

// The optional abilities of a driver, which Driver::as...() hands out. Each is a part of its driver.
// Addresses and ports are in host order. Whatever opens a link gives null when it can't.
namespace net::core::ext {

inline constexpr uint32_t noAddress = 0xFFFFFFFF;

class BroadcastDriver {
public:
    virtual LinkPtr createBroadcastLink() = 0;

protected:
    ~BroadcastDriver() = default;
};

class IPv4Driver {
public:
    /// Port 0 stands for the driver's default port.
    virtual LinkPtr connect(uint32_t address, uint16_t port) = 0;

    /// The address of our end of `link`, or `noAddress`.
    virtual uint32_t getLocalAddress(LinkPtr const& link) = 0;

protected:
    ~IPv4Driver() = default;
};

class StringAddressableDriver {
public:
    /// A host name or dotted address, optionally followed by a colon and a port.
    virtual LinkPtr connect(char const* address) = 0;

    /// For an owner that is stopping: a connect that waits for its peer on another thread fails within a
    /// moment, and so does every later one.
    virtual void cancelConnects() {}

    /// Whether the driver's own threads log nothing. For an owner that repeats a failing request without end.
    virtual void setQuiet(bool) {}

protected:
    ~StringAddressableDriver() = default;
};

class LinksEmittingDriver {
public:
    virtual IncomingLinksSource* getIncomingLinksSource() = 0;

    /// The port that peers reach us on, which the system chose if 0 was asked for; 0 when there is none.
    virtual uint16_t getLocalPort() { return 0; }

protected:
    ~LinksEmittingDriver() = default;
};

class WrappingDriver {
public:
    /// A link of this driver on top of a link of the wrapped one.
    virtual LinkPtr wrap(LinkPtr const& lower) = 0;

    /// The link below one of this driver's; null for any other.
    virtual LinkPtr unwrap(LinkPtr const& upper) = 0;

    virtual Driver* getWrappedDriver() = 0;

protected:
    ~WrappingDriver() = default;
};

} // namespace net::core::ext

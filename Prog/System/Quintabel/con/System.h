#pragma once

#include "con/ConnectionInfo.h"
#include "cstl/Singleton.h"

#include <array>

namespace con {

/// The base of CLIENT and SERVER: an entry of the registry. One thread at a time creates and destroys
/// handles.
///
/// Notifications arrive on the network's threads, so a derived destructor calls `close` before anything else.
class Handle {
public:
    Handle(Handle const&) = delete;
    Handle& operator=(Handle const&) = delete;
    virtual ~Handle();

    ConnectionInfo const& info() const { return _info; }

    /// Ends all connections and notifications for good.
    virtual void close() = 0;

protected:
    Handle(ConnectionInfo const& info, ConnectionInfo::Role role);

    /// Whether the handle is registered, and asks for something that there is an implementation of.
    bool _mayConnect() const { return _entry && _info.asksForTcp(); }

    ConnectionInfo _info;

private:
    friend class System;

    Handle** _entry = nullptr;
};

/// The registry of clients and servers. Those that outlive it are closed by force, and stay their owners' to
/// destroy.
class System : public cstl::Singleton<System> {
public:
    static constexpr size_t maxHandles = 500;

    System();
    ~System();

private:
    friend Handle;

    /// Null, with an error in the log, when the role's table is full.
    Handle** _register(Handle& handle);

    /// By role.
    std::array<Handle*, maxHandles> _handles[2] = {};
};

} // namespace con

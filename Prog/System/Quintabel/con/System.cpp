/*
 * Keeps track of clients and servers in one table per role, so that the system can close those
 * that outlive it. Each handle enters itself on construction and clears its entry on destruction.
 * One made without a system, or when its table is full, has no entry and isn't closed here.
 */
#include "con/System.h"

#include "ovs/Log.h"

#include <algorithm>

namespace con {
namespace {

constexpr char const* logChannel = "Connect:Kernel";
// Indexed by `Role`, so the order must match the enum.
constexpr char const* roleNames[] = {"server", "client"};

} // namespace

Handle::Handle(ConnectionInfo const& info, ConnectionInfo::Role role) : _info(info) {
    // `_register` picks the table by this role, so it must be set first.
    _info.role = role;
    if (System* const system = System::instance()) {
        _entry = system->_register(*this);
    }
}

Handle::~Handle() {
    if (_entry) {
        *_entry = nullptr;
    }
}

System::System() {
    OVS_LOG_REPORT(logChannel) << "Initializing connection system (base)";
}

System::~System() {
    OVS_LOG_REPORT(logChannel) << "Terminating connection system (base)";
    for (ConnectionInfo::Role role : {ConnectionInfo::Client, ConnectionInfo::Server}) {
        for (Handle* handle : _handles[role]) {
            if (handle) {
                OVS_LOG_WARNING(logChannel)
                    << "Forcing closing conection " << roleNames[role] << " ip: " << handle->_info.address
                    << "; port: " << handle->_info.port;
                // The tables go away with this object, so the handle's destructor must find no
                // entry to write to.
                handle->_entry = nullptr;
                handle->close();
            }
        }
    }
}

Handle** System::_register(Handle& handle) {
    auto& table = _handles[handle._info.role];
    auto const entry = std::ranges::find(table, nullptr);
    if (entry == table.end()) {
        OVS_LOG_ERROR(logChannel) << "Not enough space to store " << roleNames[handle._info.role]
                                  << " handle";
        return nullptr;
    }
    *entry = &handle;
    return entry;
}

} // namespace con

#pragma once

#include "fs/async/NameTree.h"
#include "fs/async/WorkerDriver.h"
#include "net/core/Driver.h"

namespace fs::async::networking {

/// What the drivers that read from a file server have in common.
class ServerDriver : public WorkerDriver {
public:
    void pump() final {
        if (_transport) {
            _transport->update();
        }
    }

protected:
    /// Addresses, host names, roots and request paths must be shorter than this.
    static constexpr size_t textCapacity = 1024;
    /// The size by which a listing marks a folder.
    static constexpr uint32_t folderSize = 0xFFFFFFFF;

    ServerDriver(uint32_t slotCount, char const* threadName)
        : WorkerDriver(slotCount, _threadParams(), threadName) {}

    /// Null without a transport, and when nobody answers.
    net::core::LinkPtr connect(char const* address) const {
        return _transport ? _transport->asStringAddressableDriver()->connect(address) : nullptr;
    }

    net::core::DriverPtr _transport;

private:
    static thread::ThreadParams _threadParams() {
        using thread::Priority;
        constexpr uint32_t stackSize = 131072;
        return {Priority::between(Priority::current(), Priority::maximum()), thread::StackSize(stackSize)};
    }
};

} // namespace fs::async::networking

#pragma once

#include <cstdint>

namespace net::core {

/// Lets a peer's first hundred faults into the log. It may go on with them for ever, and so fill the disk.
/// One thread at a time.
class FaultLimit {
public:
    static constexpr uint32_t maxLogged = 100;

    bool mayLog() { return _count < maxLogged && ++_count > 0; }

private:
    uint32_t _count = 0;
};

} // namespace net::core

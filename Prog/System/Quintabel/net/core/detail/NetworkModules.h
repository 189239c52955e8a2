#pragma once

#include "crt/Component.h"
#include "thread/ThreadParams.h"

namespace net::core::detail {

/// The component that everybody who uses sockets holds. POSIX needs no set-up, so it only announces itself.
class NetworkModules : public crt::Component<NetworkModules> {
public:
    static constexpr char const* componentName = "NetworkModules";

    /// What the threads of the socket drivers run with.
    static thread::ThreadParams threadParams();

private:
    friend Component;

    NetworkModules();
};

} // namespace net::core::detail

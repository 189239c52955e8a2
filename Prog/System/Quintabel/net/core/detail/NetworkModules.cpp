#include "net/core/detail/NetworkModules.h"

#include "crt/Output.h"
#include "ovs/Log.h"

namespace net::core::detail {

NetworkModules::NetworkModules() {
    constexpr char const* separator = "-----------+------------------\n";
    crt::detail::outputString("\nInitializing networking module\n");
    crt::detail::outputString(separator);
    crt::detail::outputString(" interface | local ip address \n");
    crt::detail::outputString(separator);
    // The phone can't list its addresses, so this line stands in place of the table's rows.
    OVS_LOG_ERROR("net") << "TODO: GetIPAddresses() is not implemented";
    crt::detail::outputString(separator);
}

thread::ThreadParams NetworkModules::threadParams() {
    constexpr uint32_t stackBytes = 128 * 1024;
    return {thread::Priority::maximum(), thread::StackSize(stackBytes)};
}

} // namespace net::core::detail

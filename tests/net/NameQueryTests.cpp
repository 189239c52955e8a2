/*
 * Replaces the resolver for the whole test program so that one name hangs for ever, and checks
 * that connecting to it still ends.
 */
#include "net/core/drivers/PosixTcp.h"
#include "tests/net/NetTest.h"

#include <future>

#include <dlfcn.h>
#include <netdb.h>
#include <unistd.h>

namespace {

constexpr std::string_view silentName = "silent.test";

} // namespace

/// The system's resolver, with one name whose server never answers.
extern "C" int getaddrinfo(char const* host, char const* service, addrinfo const* hints, addrinfo** results) {
    // pause() returns after a handled signal, so it is repeated. A null host is legal and passes
    // on.
    while (host && host == silentName) {
        pause();
    }
    // Finds the next definition after this one; a plain call would come back here.
    static auto* const original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(host, service, hints, results);
}

namespace net::test {
namespace {

TEST(NameQuery, ASilentNameServerIsGivenUpAndHoldsUpNoEnd) {
    DriverPtr const driver = createPosixTcpClient(true, 1, 80, 0, true, pool());
    std::string const address(silentName);
    EXPECT_FALSE(connect(driver, address));

    auto connecting = std::async(std::launch::async, [&] { return connect(driver, address); });
    // May run before connect() has begun; an empty link is expected either way.
    driver->asStringAddressableDriver()->cancelConnects();
    EXPECT_FALSE(connecting.get());
}

} // namespace
} // namespace net::test

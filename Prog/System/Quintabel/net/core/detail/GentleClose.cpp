#include "net/core/detail/GentleClose.h"

#include "net/core/socketApi.h"
#include "thread/Clock.h"
#include "thread/Thread.h"

#include <cerrno>
#include <poll.h>
#include <sys/socket.h>

namespace net::core::detail {
namespace {

constexpr int64_t limitMicroseconds = 1'000'000;

/// The sockets that are still being closed.
class Pending {
public:
    ~Pending() {
        while (count > 0) {
            thread::sleepMicroseconds(1000);
        }
    }

    std::atomic<int> count = 0;
};

constinit Pending pending;

/// Waits for something to come and drops it. True when nothing more will.
bool hasPeerEnded(int descriptor, int64_t waitMicroseconds) {
    pollfd record{descriptor, POLLIN, 0};
    poll(&record, 1, static_cast<int>(waitMicroseconds / 1000));
    std::byte dropped[16384];
    ssize_t const size = recv(descriptor, dropped, sizeof(dropped), MSG_DONTWAIT);
    return size == 0 || (size == -1 && errno != EAGAIN && errno != EINTR);
}

void* closeLater(void* argument) {
    int const descriptor = static_cast<int>(reinterpret_cast<intptr_t>(argument));
    int64_t const end = timer::getMicroseconds() + limitMicroseconds;
    for (int64_t left = limitMicroseconds; left > 0 && !hasPeerEnded(descriptor, left);) {
        left = end - timer::getMicroseconds();
    }
    socketApi::socketclose(descriptor);
    --pending.count;
    return nullptr;
}

bool startClosing(int descriptor) {
    ++pending.count;
    pthread_t thread;
    void* const argument = reinterpret_cast<void*>(static_cast<intptr_t>(descriptor));
    if (pthread_create(&thread, nullptr, closeLater, argument) != 0) {
        --pending.count;
        return false;
    }
    pthread_detach(thread);
    return true;
}

} // namespace

void closeGently(int descriptor) {
    socketApi::endSending(descriptor);
    if (hasPeerEnded(descriptor, 0) || !startClosing(descriptor)) {
        socketApi::socketclose(descriptor);
    }
}

} // namespace net::core::detail

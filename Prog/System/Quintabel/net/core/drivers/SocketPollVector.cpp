#include "net/core/drivers/SocketPollVector.h"

#include "net/core/socketApi.h"
#include "ovs/Log.h"

#include <cerrno>
#include <sys/eventfd.h>
#include <unistd.h>

namespace net::core::drivers {

using socketApi::logChannel;

PollWaker::PollWaker() : _descriptor(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

PollWaker::~PollWaker() {
    if (ok()) {
        close(_descriptor);
    }
}

void PollWaker::signal() const {
    eventfd_write(_descriptor, 1);
}

void PollWaker::_clear() const {
    eventfd_t count;
    eventfd_read(_descriptor, &count);
}

void SocketPollVector::pushBack(int descriptor, void* user) {
    if (_count == capacity) {
        OVS_LOG_ERROR(logChannel) << "No space for socket descriptor in SocketPollVector during pushBack";
        return;
    }
    _records[_count] = {descriptor, POLLIN, 0};
    _users[_count++] = user;
}

void SocketPollVector::eraseFast(int descriptor) {
    for (size_t i = 0; i < _count; ++i) {
        if (_records[i].fd == descriptor) {
            _records[i] = _records[--_count];
            _users[i] = _users[_count];
            return;
        }
    }
    OVS_LOG_ERROR(logChannel) << "Socket descriptor is not found in SocketPollVector during eraseFast";
}

int SocketPollVector::poll(int milliseconds, Users& ready, PollWaker const* waker) {
    pollfd& wakerRecord = _records[_count];
    wakerRecord = {waker ? waker->_descriptor : -1, POLLIN, 0};

    int result;
    do {
        result = ::poll(_records, _count + 1, milliseconds);
    } while (result == -1 && errno == EINTR);
    if (result == -1) {
        int const error = errno;
        OVS_LOG_ERROR(logChannel) << "error at poll(): " << error;
        errno = error;
        return -1;
    }

    if (waker && wakerRecord.revents != 0) {
        waker->_clear();
    }
    int readyCount = 0;
    for (size_t i = 0; i < _count; ++i) {
        if ((_records[i].revents & (POLLIN | POLLERR | POLLHUP)) != 0) {
            ready[readyCount++] = _users[i];
        }
    }
    return readyCount;
}

} // namespace net::core::drivers

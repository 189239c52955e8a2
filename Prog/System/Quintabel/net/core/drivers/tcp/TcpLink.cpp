#include "net/core/drivers/tcp/TcpLink.h"

#include "net/core/detail/GentleClose.h"
#include "net/core/drivers/tcp/SocketTcpBase.h"
#include "ovs/Log.h"
#include "thread/Clock.h"

#include <cerrno>

namespace net::core::drivers {
namespace {

constexpr char const* linkChannel = "SocketTcpBase";

} // namespace

void TcpLink::open(int descriptor) {
    _descriptor = descriptor;
    // Without a reader thread nothing can be read before the owner is ready for it.
    _hasListener = (driver().capabilities() & kCapNeedsUpdate) != 0;
    setState(LinkState::Open);
}

void TcpLink::allowReading() {
    _graceEnd = timer::getMicroseconds() + listenerGraceMicroseconds;
    _isReadingAllowed = true;
    _wakeReader();
}

void TcpLink::startReceiving() {
    if (!_hasListener && !_hasListener.exchange(true)) {
        _wakeReader();
    }
}

bool TcpLink::isReadable() const {
    return isOpen() && _isReadingAllowed && (_hasListener || timer::getMicroseconds() >= _graceEnd);
}

void TcpLink::read(std::span<std::byte> buffer) {
    if (!isReadable()) {
        return;
    }
    std::optional<size_t> const size = socketApi::receive(_descriptor, buffer);
    // A failed write uses up the socket's error, and a reset then looks like an orderly end.
    bool const isInOrder = errno == 0 && !_hasFailedWrite;
    if (!isOpen()) {
        return;
    }
    if (!size) {
        _end("disconnectByFailedRead()", isInOrder ? LinkState::Broken : LinkState::Reset);
    } else if (*size > 0) {
        deliverPackets(buffer.first(*size));
    }
}

void TcpLink::write(socketApi::GatherList const& packet) {
    if (!isOpen()) {
        return;
    }
    startReceiving();
    thread::ScopedLock lock(_writeLock);
    if (!_hasFailedWrite && !socketApi::send(_descriptor, packet.parts())) {
        OVS_LOG_REPORT(linkChannel) << "disconnectByFailedWrite()";
        _hasFailedWrite = true;
        // What the peer sent last may still wait to be read. The reader finds the end behind it.
        socketApi::shutdown(_descriptor);
    }
}

bool TcpLink::canSendAtOnce() const {
    // Whatever room there is belongs to the packet that is being sent.
    if (!_writeLock.tryLock()) {
        return false;
    }
    bool const isWritable = socketApi::isWritable(_descriptor);
    _writeLock.unlock();
    return isWritable;
}

int TcpLink::describe(char* text, size_t size) const {
    return isOpen() ? socketApi::peerName(_descriptor, text, size) : -1;
}

void TcpLink::retire() {
    if (state() != LinkState::Claimed) {
        disconnect();
    }
}

void TcpLink::reset() {
    _isReadingAllowed = false;
    if (int const descriptor = _descriptor.exchange(socketApi::invalidSocket);
        descriptor != socketApi::invalidSocket) {
        detail::closeGently(descriptor);
        // A wait that still lists the number would keep open whatever file gets it next.
        _wakeReader();
    }
    _hasFailedWrite = false;
    ContainedGenericLink::reset();
}

void TcpLink::_end(char const* reason, LinkState endState) {
    OVS_LOG_REPORT(linkChannel) << reason;
    if (tryEnd(endState)) {
        socketApi::endSending(_descriptor);
        notifyDisconnected();
    }
}

void TcpLink::_wakeReader() const {
    static_cast<SocketTcpBase&>(driver()).wakeReader();
}

} // namespace net::core::drivers

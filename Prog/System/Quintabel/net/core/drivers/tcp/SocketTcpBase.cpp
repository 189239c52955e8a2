#include "net/core/drivers/tcp/SocketTcpBase.h"

#include "net/core/LinkVisit.h"
#include "ovs/Log.h"
#include "ovs/LogMute.h"

namespace net::core::drivers {

SocketTcpBase::SocketTcpBase(bool threaded, uint32_t linkCount, TcpOptions const& options,
                             mem::PoolPtr const& pool)
    : Driver(kCapIntegrity | kCapOrdered | kCapReliable | (threaded ? 0 : kCapNeedsUpdate), pool),
      _options(options),
      _links(*this, linkCount),
      _readBuffer(pool, options.readSize) {}

bool SocketTcpBase::startUp() {
    auto const fail = [](char const* reason) {
        OVS_LOG_ERROR(logChannel) << reason;
        return false;
    };
    if (_links.wantedCount() > SocketPollVector::capacity) {
        OVS_LOG_ERROR(logChannel) << "maximum links count is too big, " << _links.wantedCount() << " > "
                                  << SocketPollVector::capacity;
        return false;
    }
    if (!_links.isAllocated()) {
        return fail("failed to allocate links");
    }
    if (_readBuffer.empty()) {
        return fail("failed to allocate rcvBuffer");
    }
    if (!_networkModules) {
        return fail("failed to init network modules");
    }
    if (!isThreaded()) {
        return true;
    }
    thread::ThreadParams const params = detail::NetworkModules::threadParams();
    return (_waker.ok() && _reader.start<&SocketTcpBase::_asyncReadingStep>(*this, "sock-read", params)) ||
           fail("error creating async reading thread");
}

void SocketTcpBase::shutDown() {
    _reader.stop([this] { wakeReader(); });
}

bool SocketTcpBase::configureSocket(int descriptor) const {
    return (!_options.noDelay || socketApi::setNoDelay(descriptor)) &&
           (_options.receiveBufferSize == 0 ||
            socketApi::setReceiveBuffer(descriptor, _options.receiveBufferSize)) &&
           (_options.sendBufferSize == 0 || socketApi::setSendBuffer(descriptor, _options.sendBufferSize)) &&
           socketApi::setNonBlocking(descriptor, false);
}

void SocketTcpBase::send(SendTargetList* targets, PacketChain const& packet) {
    socketApi::GatherList const parts(packet);
    for (SendTargetList* target = targets; target && parts.ok(); target = target->next) {
        static_cast<TcpLink*>(target->link)->write(parts);
    }
}

void SocketTcpBase::update() {
    if (isThreaded() || _isUpdating.exchange(true)) {
        return;
    }
    DriverPtr const self(this);
    _readSockets(0);
    _isUpdating = false;
}

void SocketTcpBase::_readSockets(int milliseconds) {
    SocketPollVector sockets;
    for (TcpLink& link : _links) {
        if (link.isReadable()) {
            sockets.pushBack(link.descriptor(), &link);
        }
    }
    SocketPollVector::Users ready;
    int const readyCount = sockets.poll(milliseconds, ready, &_waker);
    ovs::LogMute const mute(_isQuiet);
    for (int i = 0; i < readyCount; ++i) {
        // The slot may have changed hands during the wait. It then reads its new owner's socket, which is
        // right.
        TcpLink& link = *static_cast<TcpLink*>(ready[i]);
        if (!link.isOpen()) {
            continue;
        }
        if (LinkVisit const visit{link}) {
            link.read(_readBuffer.span());
        }
    }
}

} // namespace net::core::drivers

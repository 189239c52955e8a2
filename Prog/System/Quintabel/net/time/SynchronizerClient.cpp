#include "net/time/SynchronizerClient.h"

#include "cstl/ByteWriter.h"

namespace net::time {

SynchronizerClient::SynchronizerClient(core::LinkPtr const& link, uint32_t historyCapacity, core::Clock clock)
    : _clock(clock), _core(historyCapacity, clock) {
    setLink(link);
}

void SynchronizerClient::setLink(core::LinkPtr link) {
    if (_link) {
        _link->removeProcessor(this);
    }
    _link = std::move(link);
    if (_link) {
        _link->addProcessor(this);
    }
}

void SynchronizerClient::sendRequest() {
    _lastRequestTime = _localTime();
    if (_link) {
        std::byte request[sizeof(uint64_t)];
        cstl::ByteWriter(request, std::endian::little).write(_lastRequestTime);
        _link->send(request);
    }
}

void SynchronizerClient::update(uint64_t interval) {
    if (_localTime() - _lastRequestTime >= interval) {
        sendRequest();
    }
}

void SynchronizerClient::onIncomingPackets(core::LinkPtr const&, cstl::Bytes answer) {
    uint64_t const receiveTime = _localTime();
    cstl::ByteReader reader(answer, std::endian::little);
    uint64_t const sendTime = reader.read<uint64_t>();
    reader.setByteOrder(std::endian::big);
    uint64_t const remoteTime = reader.read<uint64_t>();
    if (reader.ok()) {
        _core.addSample(sendTime, receiveTime, remoteTime);
        _lastRoundTrip = receiveTime - sendTime;
    }
}

} // namespace net::time

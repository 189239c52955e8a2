#include "net/time/SynchronizerServer.h"

#include "cstl/ByteWriter.h"

namespace net::time {

void SynchronizerServer::addLink(core::LinkPtr const& link) {
    thread::ScopedLock lock(_lock);
    core::LinkPtr* const entry = std::find(_links.begin(), _links.end(), nullptr);
    if (link && entry != _links.end() && link->addProcessor(this)) {
        *entry = link;
    }
}

void SynchronizerServer::removeLink(core::LinkPtr const& link) {
    thread::ScopedLock lock(_lock);
    if (core::LinkPtr* const entry = std::find(_links.begin(), _links.end(), link); entry != _links.end()) {
        _vacate(*entry);
    }
}

void SynchronizerServer::removeAllLinks() {
    thread::ScopedLock lock(_lock);
    for (core::LinkPtr& entry : _links) {
        _vacate(entry);
    }
}

void SynchronizerServer::_vacate(core::LinkPtr& entry) {
    if (core::LinkPtr const link = std::move(entry)) {
        link->removeProcessor(this);
    }
}

void SynchronizerServer::onIncomingPackets(core::LinkPtr const& link, cstl::Bytes request) {
    if (request.size() < sizeof(uint64_t)) {
        return;
    }
    // The client's time goes back in the client's byte order, and ours follows big-endian.
    std::byte answer[2 * sizeof(uint64_t)];
    cstl::ByteWriter(answer, std::endian::big).writeBytes(request.first(sizeof(uint64_t))).write(_clock());
    link->send(answer);
}

} // namespace net::time

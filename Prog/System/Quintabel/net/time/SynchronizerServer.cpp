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

// No lock is held while the removal waits for an answer that is being sent, since that may end the link and
// have somebody remove it here.
void SynchronizerServer::removeLink(core::LinkPtr const& link) {
    if (link && _forget(link)) {
        link->removeProcessor(this);
    }
}

void SynchronizerServer::removeAllLinks() {
    for (core::LinkPtr const& entry : _links) {
        removeLink(_copy(entry));
    }
}

bool SynchronizerServer::_forget(core::LinkPtr const& link) {
    thread::ScopedLock lock(_lock);
    core::LinkPtr* const entry = std::find(_links.begin(), _links.end(), link);
    bool const isServed = entry != _links.end();
    if (isServed) {
        entry->reset();
    }
    return isServed;
}

core::LinkPtr SynchronizerServer::_copy(core::LinkPtr const& entry) {
    thread::ScopedLock lock(_lock);
    return entry;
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

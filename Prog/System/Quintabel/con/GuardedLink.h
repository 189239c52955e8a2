#pragma once

#include "con/ConnectionInfo.h"
#include "net/core/Link.h"
#include "thread/CriticalSection.h"

namespace con {

/// A reference to a link that the owner's thread and the network's threads both change. The lock is never
/// held while the link is called.
class GuardedLink {
public:
    net::core::LinkPtr get() const {
        thread::ScopedLock const lock(_lock);
        return _link;
    }

    net::core::LinkPtr exchange(net::core::LinkPtr link) {
        thread::ScopedLock const lock(_lock);
        return std::exchange(_link, std::move(link));
    }

    bool isOpen() const {
        net::core::LinkPtr const link = get();
        return link && link->isOpen();
    }

    Result send(cstl::Bytes message) const {
        net::core::LinkPtr const link = get();
        if (link) {
            link->send(message);
        }
        return link && link->isOpen() ? Done : NoLink;
    }

    /// Ends the link without telling `processor`, which gets no call after this has returned.
    void drop(net::core::IncomingPacketsProcessor& processor) {
        if (net::core::LinkPtr const link = exchange(nullptr)) {
            link->removeProcessor(&processor);
            link->disconnect();
        }
    }

private:
    mutable thread::CriticalSection _lock;
    net::core::LinkPtr _link;
};

} // namespace con

#pragma once

#include "mem/PoolArray.h"
#include "net/core/Clock.h"
#include "net/core/Link.h"
#include "thread/CriticalSection.h"

namespace net::time {

/// Answers the clock requests of SynchronizerClients, on the delivering threads of the links it is given.
/// Any thread may add and remove links.
class SynchronizerServer final : private core::IncomingPacketsProcessor {
public:
    explicit SynchronizerServer(uint32_t capacity, core::Clock clock = core::engineClock)
        : _clock(clock), _links(mem::defaultPool(), capacity) {}
    ~SynchronizerServer() override { removeAllLinks(); }

    /// Holds a use of the link. One beyond the capacity is ignored.
    void addLink(core::LinkPtr const& link);
    void removeLink(core::LinkPtr const& link);
    void removeAllLinks();

private:
    void onIncomingPackets(core::LinkPtr const& link, cstl::Bytes request) override;
    /// False for a link that is not in the table.
    bool _forget(core::LinkPtr const& link);
    core::LinkPtr _copy(core::LinkPtr const& entry);

    core::Clock const _clock;
    thread::CriticalSection _lock;
    mem::PoolArray<core::LinkPtr> _links;
};

} // namespace net::time

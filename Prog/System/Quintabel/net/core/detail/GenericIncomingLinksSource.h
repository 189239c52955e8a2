#pragma once

#include "net/core/IncomingLinksSource.h"
#include "net/core/LinkVisit.h"
#include "net/core/detail/ProcessorList.h"

namespace net::core::detail {

/// A source of incoming links with a list of processors.
class GenericIncomingLinksSource : public IncomingLinksSource {
public:
    bool addProcessor(IncomingLinksProcessor* processor) final;
    void removeProcessor(IncomingLinksProcessor* processor) final;

protected:
    using IncomingLinksSource::IncomingLinksSource;

    /// Shows a new link to every processor and says whether one kept it. If none did, it ends with the visit.
    bool offerIncomingLink(LinkVisit const& visit);

    /// For a driver's own thread: runs `offer`, which claims and offers a link, unless nobody is listening.
    /// Removing the last processor waits for it, so that no refused link keeps the driver beyond its owner's
    /// release.
    template <class Offer>
    bool offerIfListenedTo(Offer offer) {
        thread::ScopedLock lock(_offerLock);
        return !_processors.empty() && offer();
    }

    /// Called when the first processor has come and when the last has gone, for one change at a time.
    virtual void onProcessorsPresent(bool) {}

private:
    void _reportPresence();

    ProcessorList<IncomingLinksProcessor> _processors;
    thread::CriticalSection _offerLock;
    std::atomic<unsigned> _unreportedChanges = 0;
    bool _wasPresent = false;
};

} // namespace net::core::detail

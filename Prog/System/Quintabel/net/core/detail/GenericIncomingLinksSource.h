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

    /// Called when the first processor has come and when the last has gone, for one change at a time.
    virtual void onProcessorsPresent(bool) {}

private:
    void _reportPresence();

    ProcessorList<IncomingLinksProcessor> _processors;
    std::atomic<unsigned> _unreportedChanges = 0;
    bool _wasPresent = false;
};

} // namespace net::core::detail

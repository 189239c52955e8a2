#pragma once

#include "net/core/Link.h"
#include "net/core/detail/ProcessorList.h"

namespace net::core::detail {

/// A link with a list of processors.
class GenericLink : public Link {
public:
    bool attachProcessor(IncomingPacketsProcessor* processor) final { return _processors.add(processor); }
    void removeProcessor(IncomingPacketsProcessor* processor) final { _processors.remove(processor); }

    /// Both call the processors in the order of the list, and do nothing on a link that is not in use.
    /// A driver delivers one packet of a link after the other.
    void deliverPackets(cstl::Bytes bytes);
    void notifyDisconnected();

protected:
    using Link::Link;

    void clearProcessors() { _processors.clear(); }

private:
    ProcessorList<IncomingPacketsProcessor> _processors;
};

} // namespace net::core::detail

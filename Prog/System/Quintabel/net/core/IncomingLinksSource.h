#pragma once

#include "net/core/Link.h"

namespace net::core {

class IncomingLinksSource;

/// Is offered the links that peers open. Remove it from the source before destroying it.
class IncomingLinksProcessor {
public:
    virtual ~IncomingLinksProcessor() = default;

    /// Copy `link` to accept it; a link that no processor keeps is closed. Nothing is delivered on it before
    /// this has returned. Runs on the driver's thread, or inside pollIncomingLinks() or update().
    virtual void onIncomingLink(IncomingLinksSource* source, LinkPtr const& link) = 0;
};

/// Where a driver's incoming links appear. It is part of the driver, and any thread may use it.
class IncomingLinksSource {
public:
    virtual ~IncomingLinksSource() = default;

    /// Non-zero when the source has no thread, so that its owner must poll it.
    uint32_t pollingRequired() const { return _pollingRequired; }
    virtual void pollIncomingLinks() = 0;

    /// False, with an error in the log, for a ninth processor.
    virtual bool addProcessor(IncomingLinksProcessor* processor) = 0;

    /// Once this has returned no call reaches the processor, and none is running on another thread.
    virtual void removeProcessor(IncomingLinksProcessor* processor) = 0;

protected:
    explicit IncomingLinksSource(uint32_t pollingRequired) : _pollingRequired(pollingRequired) {}

private:
    uint32_t _pollingRequired;
};

} // namespace net::core

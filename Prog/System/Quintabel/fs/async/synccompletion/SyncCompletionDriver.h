#pragma once

#include "fs/async/RelayDriver.h"

namespace fs::async::synccompletion {

/// Serves what lies under another path prefix, one read at a time, through a single aligned bounce buffer.
/// A read larger than the buffer is refused.
class SyncCompletionDriver final : public RelayDriver {
public:
    SyncCompletionDriver(uint32_t slotCount, char const* prefix, uint32_t bufferSize);
    ~SyncCompletionDriver() override { awaitInnerReads(); }

    /// False when the prefix was too long or the buffer could not be had; nothing opens then.
    bool isReady() const { return _ready; }

private:
    File* openFile(char const* path) override;
    void onRequestTaken(Request& request) override;
    void onInnerDataArrived(Request& request) override;

    PathBuffer _prefix;
    bool _ready = false;
};

/// `out` is left empty when the driver is not ready.
void createSyncCompletionDriver(DriverPtr& out, uint32_t slotCount, char const* prefix, uint32_t bufferSize);

} // namespace fs::async::synccompletion

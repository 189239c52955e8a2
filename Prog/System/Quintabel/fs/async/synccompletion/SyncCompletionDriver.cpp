/*
 * Relays reads to files opened under another prefix, by way of the driver's inner buffer. openFile
 * wraps the inner handle in a file that refuses oversized reads. A taken request then starts an
 * inner read, and when the data arrives it is copied to the caller and the request is completed.
 */
#include "fs/async/synccompletion/SyncCompletionDriver.h"

#include "fs/async/FileHandle.h"
#include "fs/async/LogChannel.h"

#include <cstring>

namespace fs::async::synccompletion {
namespace {

class SyncCompletionFile final : public File {
public:
    SyncCompletionFile(Driver* driver, char const* path, FileHandle inner, size_t largestRead)
        : File(driver, path), _inner(std::move(inner)), _largestRead(largestRead) {}

    uint32_t getSize() const override { return _inner->getSize(); }
    File& inner() const { return *_inner.get(); }

private:
    bool check(uint32_t, uint32_t size, void*) override {
        // The whole read goes through the buffer in one piece: with 65536 bytes of buffer, a read
        // of 65536 passes and one of 65537 is refused.
        if (size > _largestRead) {
            OVS_LOG_WARNING(logChannel) << "Request too big to fit in the SyncCompletion buffer.";
            return false;
        }
        return true;
    }

    // Held for the life of this file, since reads are passed on to it.
    FileHandle const _inner;
    size_t const _largestRead;
};

} // namespace

SyncCompletionDriver::SyncCompletionDriver(uint32_t slotCount, char const* prefix, uint32_t bufferSize)
    : RelayDriver(slotCount) {
    _ready = joinPath(_prefix, prefix) && allocateInnerBuffer(bufferSize);
}

File* SyncCompletionDriver::openFile(char const* path) {
    PathBuffer innerPath;
    if (!_ready || !joinPath(innerPath, _prefix, path)) {
        return nullptr;
    }
    FileHandle inner(innerPath);
    return inner ? new SyncCompletionFile(this, path, std::move(inner), innerBuffer().size()) : nullptr;
}

void SyncCompletionDriver::onRequestTaken(Request& request) {
    auto const& file = static_cast<SyncCompletionFile const&>(*request.getFile());
    readInner(file.inner(), request.getOffset(), request.getSize());
}

void SyncCompletionDriver::onInnerDataArrived(Request& request) {
    // Copied before completeCurrent, since a completed request must have its bytes in place.
    std::memcpy(request.getDestination(), innerBuffer().data(), request.getSize());
    completeCurrent();
}

void createSyncCompletionDriver(DriverPtr& out, uint32_t slotCount, char const* prefix, uint32_t bufferSize) {
    auto const driver = cstl::makeRef<SyncCompletionDriver>(slotCount, prefix, bufferSize);
    out = driver && driver->isReady() ? driver.get() : nullptr;
}

} // namespace fs::async::synccompletion

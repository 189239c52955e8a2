#pragma once

#include "cstl/RefPtr.h"
#include "fs/async/File.h"
#include "thread/CriticalSection.h"

#include <memory>

namespace fs::async {

/// A source of files: opens them and carries out reads on them, out of a fixed pool of request slots.
/// Shared by reference count; its files must be closed before the last reference goes. Any thread may call
/// it.
class Driver : public cstl::RefObject {
public:
    explicit Driver(uint32_t slotCount);

    /// Does pending work on the calling thread, for drivers that need one.
    virtual void pump() {}

    /// Opens `path`, which is relative to this driver; null when it has no such file.
    /// The file may belong to another driver that this one forwards to.
    File* openFileLocked(char const* path);
    /// Closes a file that belongs to this driver; null is ignored.
    void closeFileLocked(File* file);

    uint32_t getOpenFileCount() const;

protected:
    /// Both run under the driver lock.
    virtual File* openFile(char const* path) = 0;
    virtual void closeFile(File* file) { delete file; }

    /// A request has just been queued. A driver that only forwards its opens never gets one.
    virtual void wake() {}

    /// Claims the next queued request for processing; null when there is none.
    Request* takeQueuedRequest();

private:
    friend class File;
    friend class Request;

    Request* allocateRequest();
    Request* _claimSlot(std::atomic<uint32_t>& cursor, Request::State from, Request::State to);

    std::unique_ptr<Request[]> const _slots;
    uint32_t const _slotCount;
    /// Where the searches start. Only hints: a stale value lengthens a search.
    std::atomic<uint32_t> _allocCursor = 0;
    std::atomic<uint32_t> _processCursor = 0;

    /// Recursive, because an open may come back to this driver through the mount table.
    mutable thread::CriticalSection _lock;
    uint32_t _openFiles = 0;
};

using DriverPtr = cstl::RefPtr<Driver>;

} // namespace fs::async

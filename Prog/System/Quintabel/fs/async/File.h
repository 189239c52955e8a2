#pragma once

#include "fs/async/Handler.h"
#include "fs/async/Path.h"
#include "fs/async/Request.h"

namespace fs::async {

/// An open file. It belongs to the driver that opened it and goes back through `Manager::closeFile`, after
/// all its requests have been removed; `FileHandle` does that for a scope. Any thread may read.
class File {
public:
    File(Driver* driver, char const* path);
    virtual ~File() = default;

    virtual uint32_t getSize() const = 0;

    char const* getPath() const { return _path; }
    Driver* getDriver() const { return _driver; }
    /// Requests that were made on this file and are not yet removed.
    uint32_t getActiveRequests() const { return _activeRequests; }

    /// Whether such a read would be admitted. Logs why not.
    bool validate(uint32_t offset, uint32_t size, void* destination);

    /// Prepares a read, which begins with `Request::start`. The handler may be null.
    /// Null when the read is not admitted or the driver has no free slot.
    Request* readAsync(uint32_t offset, uint32_t size, void* destination, Handler* handler,
                       uintptr_t user = 0);

    /// Blocks until the read has ended; true when all `size` bytes arrived. A size of 0 is not admitted.
    bool readSync(uint32_t offset, uint32_t size, void* destination);

    static void startRequest(Request* request) { request->start(); }
    /// `Request::remove`, with null ignored.
    static void removeRequest(Request* request);

protected:
    /// The driver's own admission test, for a range that lies inside the file.
    virtual bool check(uint32_t /*offset*/, uint32_t /*size*/, void* /*destination*/) { return true; }

private:
    friend class Request;

    Driver* const _driver;
    PathBuffer _path;
    std::atomic<uint32_t> _activeRequests = 0;
};

} // namespace fs::async

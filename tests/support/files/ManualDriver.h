/*
 * Lets a test decide when and how asynchronous reads end. Requests wait in the base driver's queue
 * until `serveNext` takes one and either completes it from `_contents` or fails it. The public
 * hooks and flags let a test refuse paths, fail reads and notice the driver's destruction, and
 * `RecordingHandler` keeps the order in which a handler was called.
 */
#pragma once

#include "fs/async/Driver.h"

#include <cstring>
#include <functional>
#include <string>
#include <vector>

namespace support {

/// Has `contents` under every name, and notes what it is asked. Reads wait for `serveNext` unless it is told
/// to serve them at once.
class ManualDriver final : public fs::async::Driver {
public:
    explicit ManualDriver(std::string contents = "0123456789", uint32_t slotCount = 4)
        : Driver(slotCount), _contents(std::move(contents)) {}

    ~ManualDriver() override { onDestroyed(); }

    /// False when nothing was queued.
    bool serveNext() {
        fs::async::Request* const request = takeQueuedRequest();
        if (!request) {
            return false;
        }
        // Failed reads count too, but calls that find the queue empty don't.
        ++reads;
        if (failsReads) {
            request->fail();
        } else {
            // The range isn't checked here, so a request must lie within `_contents`.
            std::memcpy(request->getDestination(), &_contents[request->getOffset()], request->getSize());
            request->complete();
        }
        return true;
    }

    std::function<bool(char const*)> onOpen = [](char const*) { return true; };
    std::function<void()> onDestroyed = [] {};
    bool servesAtOnce = false;
    bool failsReads = false;
    int reads = 0;

private:
    struct ManualFile final : fs::async::File {
        using File::File;
        uint32_t getSize() const override {
            // The cast holds because `openFile` creates these files with this driver.
            return static_cast<uint32_t>(static_cast<ManualDriver*>(getDriver())->_contents.size());
        }
    };

    fs::async::File* openFile(char const* path) override {
        return onOpen(path) ? new ManualFile(this, path) : nullptr;
    }

    void wake() override {
        // One call serves one request at most, so requests that were queued before the flag was
        // set may still need `serveNext`.
        if (servesAtOnce) {
            serveNext();
        }
    }

    std::string _contents;
};

/// Notes its calls: "start", the bytes done, "complete" or "error".
struct RecordingHandler : fs::async::Handler {
    void onStart(fs::async::File*, fs::async::Request*, uintptr_t) override { calls.push_back("start"); }
    void onError(fs::async::File*, fs::async::Request*, uintptr_t) override { calls.push_back("error"); }
    void onComplete(fs::async::File*, fs::async::Request*, uintptr_t) override {
        calls.push_back("complete");
    }
    void onProgress(fs::async::File*, fs::async::Request* request, uintptr_t) override {
        // Progress is noted as a bare number, so 10 bytes done become "10" between the named
        // calls.
        calls.push_back(std::to_string(request->getBytesDone()));
    }

    std::vector<std::string> calls;
};

} // namespace support

/*
 * Admits reads, fills in a request slot for each, and builds the blocking read on top of the
 * asynchronous one. A read passes `validate`, takes a slot from the driver and is returned
 * unstarted, so the caller decides when it begins. `readSync` starts it at once, pumps the driver
 * until its handler posts, then looks at the outcome and removes the request.
 */
#include "fs/async/File.h"

#include "fs/async/LogChannel.h"
#include "fs/async/Manager.h"
#include "thread/CountedCondition.h"

namespace fs::async {
namespace {

/// How long a blocking read sleeps before it pumps its driver again.
constexpr uint64_t pumpIntervalMicroseconds = 4000;

class SyncReadHandler final : public Handler {
public:
    void onError(File*, Request*, uintptr_t) override { finished.post(); }
    void onComplete(File*, Request*, uintptr_t) override { finished.post(); }

    thread::CountedCondition finished;
};

} // namespace

File::File(Driver* driver, char const* path) : _driver(driver) {
    // A path of more than 259 characters is cut to fit, since `joinPath` would otherwise leave the
    // name empty.
    joinPath(_path, std::string_view(path).substr(0, pathCapacity - 1));
}

bool File::validate(uint32_t offset, uint32_t size, void* destination) {
    if (!Manager::instance()) {
        return false;
    }
    if (!destination) {
        OVS_LOG_ERROR(logChannel) << "Request to null destionation failed";
        return false;
    }
    if (size == 0) {
        OVS_LOG_ERROR(logChannel) << "Request failed: size is 0";
        return false;
    }
    // Widened to 64 bits so that the sum cannot wrap: offset 0xFFFFFFF0 with size 0x20 gives
    // 0x100000010 and is refused, where 32 bits would give 0x10.
    if (uint64_t{offset} + size > getSize()) {
        OVS_LOG_ERROR(logChannel) << "Request failed: out of bounds (footer)";
        return false;
    }
    return check(offset, size, destination);
}

Request* File::readAsync(uint32_t offset, uint32_t size, void* destination, Handler* handler,
                         uintptr_t user) {
    if (!validate(offset, size, destination)) {
        return nullptr;
    }
    Request* const request = _driver->allocateRequest();
    if (!request) {
        return nullptr;
    }
    ++_activeRequests;
    request->_driver = _driver;
    request->_file = this;
    request->_handler = handler ? handler : &Handler::nullHandler;
    request->_user = user;
    request->_offset = offset;
    request->_size = size;
    request->_destination = static_cast<uint8_t*>(destination);
    request->_bytesDone.store(0, std::memory_order_relaxed);
    return request;
}

bool File::readSync(uint32_t offset, uint32_t size, void* destination) {
    // Lives on this stack, so the function must not return before the request has reported its
    // end.
    SyncReadHandler handler;
    Request* const request = readAsync(offset, size, destination, &handler);
    if (!request) {
        return false;
    }
    request->start();
    // Pumps before the first wait, because a driver without a thread may do the read only inside
    // `pump`. The timeout brings the loop round again when one pump was not enough.
    do {
        _driver->pump();
    } while (!handler.finished.timedWait(pumpIntervalMicroseconds));

    // The state has to be read before `remove`, which gives the slot up for reuse.
    bool const succeeded = request->getState() == Request::State::Done;
    request->remove();
    return succeeded;
}

void File::removeRequest(Request* request) {
    if (request) {
        request->remove();
    }
}

} // namespace fs::async

/*
 * Carries out queued reads one after another on a worker thread, which waits on a counted
 * condition between them.
 */
#include "fs/async/WorkerDriver.h"

namespace fs::async {

WorkerDriver::WorkerDriver(uint32_t slotCount, thread::ThreadParams const& params, char const* threadName)
    : Driver(slotCount), ThreadObject(params, threadName) {}

void WorkerDriver::stopWorker() {
    // Set before the post, so that the worker it wakes sees the flag and leaves its loop.
    _stopping = true;
    _wakes.post();
    wait();
}

void WorkerDriver::run() {
    for (_wakes.wait(); !_stopping; _wakes.wait()) {
        Request* const request = takeQueuedRequest();
        if (!request) {
            continue; // It was cancelled.
        }
        request->progress(0);
        if (read(*request)) {
            request->complete();
        } else {
            request->fail();
        }
    }
}

} // namespace fs::async

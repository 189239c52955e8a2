#pragma once

#include "fs/async/Driver.h"
#include "thread/CountedCondition.h"
#include "thread/ThreadObject.h"

namespace fs::async {

/// A driver that carries out its reads one at a time on a thread of its own.
/// The most derived class calls `startWorker` when it is built and `stopWorker` first in its destructor.
class WorkerDriver : public Driver, private thread::ThreadObject {
protected:
    WorkerDriver(uint32_t slotCount, thread::ThreadParams const& params, char const* threadName);

    bool startWorker() { return start(); }
    void stopWorker();

    /// Fills the request's destination, on the worker thread. False fails the request.
    virtual bool read(Request const& request) = 0;

private:
    void wake() final { _wakes.post(); }
    void run() final;

    /// Posted once for every started request, and once to stop.
    thread::CountedCondition _wakes;
    std::atomic<bool> _stopping = false;
};

} // namespace fs::async

#pragma once

#include "mem/Pool.h"
#include "thread/Runnable.h"

namespace thread {

/// Gives runnables threads of their own and clears those threads away when they have finished: on collect(),
/// and about twice a second once the service's own thread has been started. Any thread may call it.
class Service final : public ThreadObject {
public:
    /// The threads' objects come from `pool`, which must be thread-safe.
    Service(mem::PoolPtr const& pool, bool startNow);

    /// Waits for the runnables that are still at work.
    ~Service() override;

    /// `runnable` stays the caller's and must outlive its run. False when it could not be given a thread.
    bool executeAsync(Runnable* runnable, char const* name = "thread::Service::executeAsync");

    void collect();

    /// The threads not yet cleared away.
    size_t getThreadCount() const;

private:
    struct Job;

    void run() override;
    Job* _popJob();

    mem::PoolPtr const _pool;
    mutable CriticalSection _jobsLock;
    Condition _stopSignal;
    Job* _jobs = nullptr;
    bool _stopping = false;
};

} // namespace thread

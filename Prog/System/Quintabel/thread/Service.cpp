/*
 * Wraps each runnable in a job with its own thread and keeps the jobs in a linked list under
 * _jobsLock. executeAsync() starts and links them; collect(), which run() also calls at intervals,
 * unlinks and destroys those no longer running. The destructor ends the service's own thread first
 * and then takes down the remaining jobs.
 */
#include "thread/Service.h"

#include "mem/New.h"

namespace thread {
namespace {

constexpr uint32_t collectPeriodMilliseconds = 520;

Priority raisedPriority() {
    return Priority::between(Priority::current(), Priority::maximum());
}

} // namespace

struct Service::Job {
    Job(Runnable* runnable, char const* name)
        : runner(runnable, raisedPriority(), StackSize::current(), name) {}

    RunnableRunner runner;
    Job* next = nullptr;
};

Service::Service(mem::PoolPtr const& pool, bool startNow)
    : ThreadObject(raisedPriority(), StackSize::current(), "thread.Service"), _pool(pool) {
    if (startNow) {
        start();
    }
}

Service::~Service() {
    {
        ScopedLock const lock(_jobsLock);
        _stopping = true;
        _stopSignal.signal();
    }
    wait();

    // Outside the lock, because a runnable may yet hand in another.
    while (Job* const job = _popJob()) {
        // The runner's destructor waits here until its runnable has returned.
        mem::destroy(_pool, job);
    }
}

bool Service::executeAsync(Runnable* runnable, char const* name) {
    Job* const job = mem::create<Job>(_pool, runnable, name);
    // The job is started before it is linked, because collect() would take one that isn't running
    // yet for a finished one.
    if (!job || !job->runner.start()) {
        mem::destroy(_pool, job);
        return false;
    }
    ScopedLock const lock(_jobsLock);
    job->next = std::exchange(_jobs, job);
    return true;
}

void Service::collect() {
    ScopedLock const lock(_jobsLock);
    for (Job** link = &_jobs; *link;) {
        if ((*link)->runner.getState() == State::Running) {
            link = &(*link)->next;
        } else {
            // The link now holds the next job, so it must not advance.
            mem::destroy(_pool, std::exchange(*link, (*link)->next));
        }
    }
}

size_t Service::getThreadCount() const {
    ScopedLock const lock(_jobsLock);
    size_t count = 0;
    for (Job const* job = _jobs; job; job = job->next) {
        ++count;
    }
    return count;
}

void Service::run() {
    ScopedLock const lock(_jobsLock);
    // The wait lets go of the lock, so others can hand in work meanwhile. collect() locks it a
    // second time but gives that up before the next wait, which can undo only one.
    while (!_stopSignal.waitFor(_jobsLock, collectPeriodMilliseconds, [this] { return _stopping; })) {
        collect();
    }
}

Service::Job* Service::_popJob() {
    ScopedLock const lock(_jobsLock);
    return _jobs ? std::exchange(_jobs, _jobs->next) : nullptr;
}

} // namespace thread

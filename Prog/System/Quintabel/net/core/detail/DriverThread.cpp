#include "net/core/detail/DriverThread.h"

#include "thread/ThreadObject.h"

namespace net::core::detail {

/// Lives in the default pool, because it may outlast the driver and the driver's pool.
class DriverThread::Worker final : public thread::ThreadObject {
public:
    Worker(Driver& driver, StepFunction step, char const* name, thread::ThreadParams const& params)
        : ThreadObject(params, name), driver(driver), _step(step) {}
    ~Worker() override { wait(); }

    static inline constinit thread_local Worker* current = nullptr;

    Driver& driver;
    std::atomic<bool> isStopping = false;
    bool mustDestroyDriver = false;
    Worker* nextOrphan = nullptr;

private:
    void run() override;

    StepFunction _step;
};

/// Workers that destroyed their own driver. Nobody is left to free them, so whoever starts the next thread
/// does, and the end of the program waits for the rest.
class DriverThread::Orphans {
public:
    static Orphans& instance() {
        static Orphans orphans;
        return orphans;
    }

    ~Orphans() {
        while (Worker* const worker = _take([](Worker const&) { return true; })) {
            mem::destroy(mem::defaultPool(), worker);
        }
    }

    void add(Worker& worker) {
        thread::ScopedLock lock(_lock);
        worker.nextOrphan = std::exchange(_first, &worker);
    }

    void freeFinished() {
        auto const isFinished = [](Worker const& worker) {
            return worker.getState() == Worker::State::Finished;
        };
        while (Worker* const worker = _take(isFinished)) {
            mem::destroy(mem::defaultPool(), worker);
        }
    }

private:
    template <class Predicate>
    Worker* _take(Predicate matches) {
        thread::ScopedLock lock(_lock);
        for (Worker** place = &_first; *place; place = &(*place)->nextOrphan) {
            if (matches(**place)) {
                return std::exchange(*place, (*place)->nextOrphan);
            }
        }
        return nullptr;
    }

    thread::CriticalSection _lock;
    Worker* _first = nullptr;
};

void DriverThread::Worker::run() {
    current = this;
    while (!isStopping && !mustDestroyDriver) {
        _step(driver);
    }
    current = nullptr;
    if (mustDestroyDriver) {
        Orphans::instance().add(*this);
        driver._destroyNow();
    }
}

bool DriverThread::deferDestruction(Driver& driver) {
    Worker* const worker = Worker::current;
    if (!worker || &worker->driver != &driver) {
        return false;
    }
    worker->mustDestroyDriver = true;
    return true;
}

bool DriverThread::_start(Driver& driver, StepFunction step, char const* name,
                          thread::ThreadParams const& params) {
    Orphans::instance().freeFinished();
    _worker = mem::create<Worker>(mem::defaultPool(), driver, step, name, params);
    return _worker && _worker->start();
}

void DriverThread::_requestStop() {
    _worker->isStopping = true;
}

void DriverThread::_join() {
    Worker* const worker = std::exchange(_worker, nullptr);
    if (!worker->isCurrentThread()) {
        mem::destroy(mem::defaultPool(), worker);
    }
}

} // namespace net::core::detail

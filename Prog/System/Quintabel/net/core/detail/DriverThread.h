#pragma once

#include "net/core/Driver.h"
#include "thread/ThreadParams.h"

namespace net::core::detail {

/// A thread that repeats one step of a driver, without holding a reference to it.
///
/// When the driver's last reference ends on this very thread, its destruction is put off until the step has
/// returned, and the thread then ends by itself. So a step may always go on using the driver.
class DriverThread {
public:
    DriverThread() = default;
    DriverThread(DriverThread const&) = delete;
    DriverThread& operator=(DriverThread const&) = delete;

    /// Call it from the driver's startUp(). False when there can be no thread.
    template <auto Step, class T>
    bool start(T& driver, char const* name, thread::ThreadParams const& params) {
        return _start(
            driver, [](Driver& owner) { (static_cast<T&>(owner).*Step)(); }, name, params);
    }

    /// Call it from the driver's shutDown(). `wake` must make a step that is waiting return.
    template <class Wake>
    void stop(Wake wake) {
        if (_worker) {
            _requestStop();
            wake();
            _join();
        }
    }

    /// True when the caller is a thread of `driver`, which will then destroy it.
    static bool deferDestruction(Driver& driver);

private:
    class Worker;
    class Orphans;
    using StepFunction = void (*)(Driver&);

    bool _start(Driver& driver, StepFunction step, char const* name, thread::ThreadParams const& params);
    void _requestStop();
    void _join();

    Worker* _worker = nullptr;
};

} // namespace net::core::detail

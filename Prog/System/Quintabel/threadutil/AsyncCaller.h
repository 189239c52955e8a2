#pragma once

#include "thread/ThreadObject.h"

#include <functional>
#include <optional>

namespace threadutil {

/// Runs one call on a thread of its own, as often as it is started. The finished thread is cleared away at
/// the Manager's next tick. Main thread only.
class AsyncCaller {
public:
    explicit AsyncCaller(std::function<void()> callee, uint32_t stackSize = thread::StackSize::minimumBytes)
        : _callee(std::move(callee)), _stackSize(stackSize) {}

    /// Waits for a running call.
    ~AsyncCaller() { _destroyThread(); }

    /// False while the previous run has not finished, and when there can be no thread.
    bool start();

    /// From a start until the thread has been cleared away.
    bool hasThread() const { return _thread.has_value(); }

private:
    class MyThreadObject final : public thread::ThreadObject {
    public:
        explicit MyThreadObject(AsyncCaller& caller);
        ~MyThreadObject() override { wait(); }

    private:
        void run() override;

        AsyncCaller& _caller;
    };

    static void _killMyThread(void volatile* caller);
    void _destroyThread();

    std::function<void()> const _callee;
    uint32_t const _stackSize;
    std::optional<MyThreadObject> _thread;
};

} // namespace threadutil

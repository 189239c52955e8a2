#pragma once

#include "thread/ThreadObject.h"

namespace thread {

/// Work that can be given a thread of its own.
class Runnable {
public:
    virtual ~Runnable() = default;
    virtual void run() = 0;
};

/// The thread of a Runnable, which must outlive the run.
class RunnableRunner final : public ThreadObject {
public:
    RunnableRunner(Runnable* runnable, Priority priority, StackSize stackSize, char const* name = nullptr)
        : ThreadObject(priority, stackSize, name), _runnable(runnable) {}
    ~RunnableRunner() override { wait(); }

private:
    void run() override { _runnable->run(); }

    Runnable* _runnable;
};

} // namespace thread

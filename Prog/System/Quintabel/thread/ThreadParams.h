#pragma once

#include <cstdint>

namespace thread {

/// A scheduling priority. Threads record theirs, but all run with the system's default scheduling.
class Priority {
public:
    constexpr explicit Priority(int64_t value) : _value(value) {}

    static Priority current();
    static Priority maximum();
    static constexpr Priority between(Priority a, Priority b) { return Priority((a._value + b._value) / 2); }

    constexpr int64_t value() const { return _value; }

private:
    int64_t _value;
};

/// The stack that a thread's own code needs. It gets more where the system's libraries call for that.
class StackSize {
public:
    static constexpr uint32_t minimumBytes = 16384;

    /// Less than the minimum is raised to it, with a warning.
    explicit StackSize(uint32_t bytes);

    /// That of the calling thread.
    static StackSize current();

    uint32_t bytes() const { return _bytes; }

private:
    uint32_t _bytes;
};

struct ThreadParams {
    ThreadParams(Priority priority, StackSize stackSize) : priority(priority), stackSize(stackSize) {}

    Priority priority;
    StackSize stackSize;
};

} // namespace thread

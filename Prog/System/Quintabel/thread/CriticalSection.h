#pragma once

#include <pthread.h>

namespace thread {

/// A recursive mutex. Its constructor is constant, so a static one works before any initialiser has run.
class CriticalSection {
public:
    constexpr CriticalSection() = default;
    CriticalSection(CriticalSection const&) = delete;
    CriticalSection& operator=(CriticalSection const&) = delete;
    ~CriticalSection() { pthread_mutex_destroy(&_mutex); }

    void lock() { pthread_mutex_lock(&_mutex); }
    void unlock() { pthread_mutex_unlock(&_mutex); }
    [[nodiscard]] bool tryLock() { return pthread_mutex_trylock(&_mutex) == 0; }

private:
    friend class Condition;

    pthread_mutex_t _mutex = PTHREAD_RECURSIVE_MUTEX_INITIALIZER_NP;
};

/// Holds a critical section until the end of the scope.
class [[nodiscard]] ScopedLock {
public:
    explicit ScopedLock(CriticalSection& section) : ScopedLock(&section) {}

    /// For objects whose locking is optional: null locks nothing.
    explicit ScopedLock(CriticalSection* section) : _section(section) {
        if (_section) {
            _section->lock();
        }
    }

    ScopedLock(ScopedLock const&) = delete;
    ScopedLock& operator=(ScopedLock const&) = delete;

    ~ScopedLock() {
        if (_section) {
            _section->unlock();
        }
    }

private:
    CriticalSection* _section;
};

} // namespace thread

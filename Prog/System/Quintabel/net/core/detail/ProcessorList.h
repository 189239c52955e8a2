#pragma once

#include "thread/Condition.h"
#include "thread/Thread.h"

#include <array>
#include <cstddef>

namespace net::core::detail {

/// Up to eight listeners, which any thread may add, remove and call, also from inside a call.
/// No lock is held during a call. Instead the list knows the running calls, and a removal waits for them.
class ProcessorListBase {
public:
    static constexpr size_t capacity = 8;

    bool empty() const;
    void clear();

protected:
    struct Snapshot {
        std::array<void*, capacity> processors;
        size_t count = 0;
    };

    /// Marks one processor as being called by this thread, provided that it is still in the list.
    class Call {
    public:
        Call(ProcessorListBase& list, void* processor);
        ~Call();
        explicit operator bool() const { return _processor != nullptr; }

    private:
        friend class ProcessorListBase;

        ProcessorListBase& _list;
        void* _processor = nullptr;
        thread::ThreadId _thread = 0;
        Call* _next = nullptr;
    };

    bool _add(void* processor);
    void _remove(void* processor);
    Snapshot _snapshot() const;

private:
    /// The count when the processor is not in the list.
    size_t _indexOf(void* processor) const;
    bool _isBeingCalled(void* processor, bool byThisThread) const;

    mutable thread::CriticalSection _lock;
    thread::Condition _callEnded;
    Snapshot _entries;
    Call* _calls = nullptr;
    unsigned _waiterCount = 0;
};

template <class Processor>
class ProcessorList : public ProcessorListBase {
public:
    /// False, with an error in the log, when the list is full.
    bool add(Processor* processor) { return _add(processor); }

    /// Moves the last entry into the gap, and waits for the calls that other threads are making to
    /// `processor`.
    void remove(Processor* processor) { _remove(processor); }

    /// Calls `function(Processor&)` for those that are in the list now and still are when their turn comes.
    template <class Function>
    void forEach(Function function) {
        Snapshot const snapshot = _snapshot();
        for (size_t i = 0; i < snapshot.count; ++i) {
            if (Call const call{*this, snapshot.processors[i]}) {
                function(*static_cast<Processor*>(snapshot.processors[i]));
            }
        }
    }
};

} // namespace net::core::detail

#pragma once

#include "mem/CallSite.h"
#include "trace/Recorder.h"

namespace tq::trace {

/// Marks stretches of a thread's time for the profiler. Every enter is closed by one leave, innermost first.
class Tracer {
public:
    /// How much detail is wanted: 0 for none. Scopes of a higher level are skipped.
    static inline constinit int _filter = 1;

    static void enter(void const* codeAddr) { tq::detail::record<&Recorder::enter>(codeAddr); }

    static void enterNamed(char const* name, uintptr_t threadId, uint64_t time) {
        tq::detail::record<&Recorder::enterNamed>(name, threadId, time);
    }

    static void leave() { tq::detail::record<&Recorder::leave>(); }
};

/// Instruments the function that declares it, when the filter is at least `level`. The profiler sees two
/// nested scopes: the place that called the function, and the function itself.
class [[nodiscard]] Scope {
public:
    [[gnu::always_inline]] explicit Scope(int level = 1)
        : _recorder(Tracer::_filter >= level ? Recorder::current() : nullptr) {
        if (_recorder) [[unlikely]] {
            _recorder->enter(__builtin_return_address(0));
            _recorder->enter(mem::callSite());
        }
    }

    Scope(Scope const&) = delete;
    Scope& operator=(Scope const&) = delete;

    ~Scope() {
        if (_recorder) [[unlikely]] {
            _recorder->leave();
            _recorder->leave();
        }
    }

private:
    Recorder* _recorder;
};

/// One scope that the profiler shows under `name`, whatever the filter.
class [[nodiscard]] NamedScope {
public:
    explicit NamedScope(char const* name) : _recorder(Recorder::current()) {
        if (_recorder) [[unlikely]] {
            _enter(name);
        }
    }

    NamedScope(NamedScope const&) = delete;
    NamedScope& operator=(NamedScope const&) = delete;

    ~NamedScope() {
        if (_recorder) [[unlikely]] {
            _recorder->leave();
        }
    }

private:
    void _enter(char const* name);

    Recorder* _recorder;
};

} // namespace tq::trace

#include "trace/Tracer.h"

#include "thread/Clock.h"
#include "thread/Thread.h"

namespace tq::trace {

NamedScope::NamedScope(char const* name) : _recorder(Recorder::current()) {
    if (_recorder) {
        _recorder->enterNamed(name, thread::getCurrentThreadId(), static_cast<uint64_t>(timer::getTicks()));
    }
}

NamedScope::~NamedScope() {
    if (_recorder) {
        _recorder->leave();
    }
}

} // namespace tq::trace

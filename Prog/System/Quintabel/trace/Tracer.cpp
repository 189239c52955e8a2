/*
 * Stamps a named scope's enter event with the calling thread and current ticks.
 */
#include "trace/Tracer.h"

#include "thread/Clock.h"
#include "thread/Thread.h"

namespace tq::trace {

void NamedScope::_enter(char const* name) {
    _recorder->enterNamed(name, thread::getCurrentThreadId(), static_cast<uint64_t>(timer::getTicks()));
}

} // namespace tq::trace

#pragma once

#include "thread/CriticalSection.h"

namespace gmd {

/// Holds the one recursive lock of debug drawing for a scope. The loading screen draws on the render thread
/// while scripts go on, so the lock covers the manager's lists, the whole draw pass and every change of a
/// primitive. It is taken before `font3::FontLock`, never after.
class [[nodiscard]] DrawLock {
public:
    DrawLock() : _lock(_section) {}

private:
    static inline constinit thread::CriticalSection _section;

    thread::ScopedLock _lock;
};

} // namespace gmd

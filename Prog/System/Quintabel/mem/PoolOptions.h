#pragma once

// The command line's say in how pools are built. PREFIX selects pools by the start of their name, all of them
// when it is empty:
//
//     -memdebugPREFIX    -mdPREFIX     a DebugPool around the pool
//     -memmonitorPREFIX  -mmPREFIX     a MonitorPool around it
//     -membreak(NAME;address=A,size=S,number=N)     break settings for the DebugPool of exactly that name
namespace mem {

namespace pools {
class DebugPool;
}

namespace detail {

/// The profiler's filter level from which building and releasing pools is traced.
inline constexpr int poolTraceLevel = 2;

struct PoolOptions {
    bool debug = false;
    bool monitor = false;
};

PoolOptions checkPoolOptions(char const* name);

/// Malformed arguments are reported and skipped.
void applyMemBreak(char const* name, pools::DebugPool& debugPool);

} // namespace detail
} // namespace mem

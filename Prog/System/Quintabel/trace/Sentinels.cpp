/*
 * Satisfies `Sentinel`'s calls to `start` and `stop` without the profiler.
 */
#include "trace/Sentinels.h"

namespace tq::transport {

[[gnu::weak]] void start() {}
[[gnu::weak]] void stop() {}

} // namespace tq::transport

/*
 * Offers two clocks: a steady one counted from the first `GetTicks` call, and the system's,
 * rounded down to whole milliseconds.
 */
#include "platform/system/SystemTime.h"

namespace Tizen::System {

using namespace std::chrono;

long long SystemTime::GetTicks() {
    static steady_clock::time_point const start = steady_clock::now();
    return duration_cast<milliseconds>(steady_clock::now() - start).count();
}

Base::DateTime SystemTime::GetCurrentTime() {
    return Base::DateTime(floor<milliseconds>(system_clock::now()));
}

} // namespace Tizen::System

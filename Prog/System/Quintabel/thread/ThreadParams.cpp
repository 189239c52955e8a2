#include "thread/ThreadParams.h"

#include "crt/Output.h"
#include "ovs/Log.h"

#include <algorithm>
#include <cstdlib>
#include <pthread.h>

namespace thread {

Priority Priority::current() {
    int policy = 0;
    sched_param parameters{};
    pthread_getschedparam(pthread_self(), &policy, &parameters);
    return Priority(parameters.sched_priority);
}

Priority Priority::maximum() {
    return Priority(sched_get_priority_max(SCHED_OTHER));
}

StackSize::StackSize(uint32_t bytes) : _bytes(std::max(bytes, minimumBytes)) {
    if (bytes < minimumBytes) {
        OVS_LOG_WARNING("thread") << "stack size asked is less that minimal required: " << bytes << " < "
                                  << minimumBytes;
    }
}

StackSize StackSize::current() {
    // A main thread without a stack limit reports most of the address space, which no new thread could get.
    constexpr size_t largestReported = 64 << 20;

    pthread_attr_t attributes;
    if (int const error = pthread_getattr_np(pthread_self(), &attributes)) {
        crt::detail::output("pthread_getattr_np failed with code %d\n", error);
        std::abort();
    }
    size_t bytes = 0;
    if (int const error = pthread_attr_getstacksize(&attributes, &bytes)) {
        crt::detail::output("pthread_attr_getstacksize failed with code %d\n", error);
        std::abort();
    }
    pthread_attr_destroy(&attributes);
    return StackSize(static_cast<uint32_t>(std::min(bytes, largestReported)));
}

} // namespace thread

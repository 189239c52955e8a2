#pragma once

namespace mem {

/// An address inside the calling function. Requests carry one so that leak reports and the memory monitor
/// can tell who asked; as a default argument it names the caller.
[[gnu::always_inline]] inline void const* callSite() {
    void const* address;
#if defined(__x86_64__)
    asm volatile("lea 0(%%rip), %0" : "=r"(address));
#elif defined(__arm__)
    asm volatile("mov %0, pc" : "=r"(address));
#else
    address = __builtin_return_address(0);
#endif
    return address;
}

} // namespace mem

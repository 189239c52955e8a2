#pragma once

#include "net/core/detail/GenericLink.h"
#include "thread/CriticalSection.h"

#include <vector>

namespace net::core::detail {

/// The lock under which a layer sends or disconnects.
///
/// A write that fails ends its link inside the send. The link's processors hear of an end only when this
/// thread holds no such lock any more: one of them may wait for its delivery on another thread, and that
/// delivery for the lock.
class [[nodiscard]] SendLock {
public:
    explicit SendLock(thread::CriticalSection& lock);
    SendLock(SendLock const&) = delete;
    SendLock& operator=(SendLock const&) = delete;
    ~SendLock();

    /// Puts off a link's last notice. False when the calling thread holds no lock of this kind.
    static bool postponeNotice(GenericLink& link);

private:
    static inline constinit thread_local SendLock* _outermost = nullptr;

    thread::CriticalSection& _lock;
    std::vector<cstl::RefPtr<GenericLink>> _endedLinks;
};

} // namespace net::core::detail

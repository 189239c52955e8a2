#pragma once

#include <utility>

namespace ovs {

/// While one lives, what its thread logs is dropped unless it is critical. For work that is repeated without
/// end.
class [[nodiscard]] LogMute {
public:
    explicit LogMute(bool isMuted) : _before(std::exchange(_isMuted, _isMuted || isMuted)) {}
    LogMute(LogMute const&) = delete;
    LogMute& operator=(LogMute const&) = delete;
    ~LogMute() { _isMuted = _before; }

private:
    friend class Log;

    static inline constinit thread_local bool _isMuted = false;

    bool const _before;
};

} // namespace ovs

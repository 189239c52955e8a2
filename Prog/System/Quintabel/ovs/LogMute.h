#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <utility>

namespace ovs {

/// What some work that is repeated without end has logged, a few lines in each round. It belongs to the work.
class LogRounds {
public:
    /// Begins a round. Not while another thread logs for the last one.
    void next() { ++_round; }

private:
    friend class LogMute;

    struct Line {
        size_t hash = 0;
        uint32_t round = 0;
    };

    /// Remembers the text, and tells whether this round or the one before had it already.
    bool _isRepeated(std::string_view text);

    uint32_t _round = 2;
    std::array<Line, 8> _lines;
    size_t _oldest = 0;
};

/// While one lives, what its thread logs is dropped unless it is critical or news. The innermost one counts.
class [[nodiscard]] LogMute {
public:
    /// Drops everything, or nothing more than before.
    explicit LogMute(bool isMuted) : _before(_innermost), _isMuted(isMuted) {
        if (isMuted) {
            _innermost = this;
        }
    }

    /// Drops what the round before has logged too, if `isMuted`.
    LogMute(LogRounds& rounds, bool isMuted)
        : _before(std::exchange(_innermost, this)), _rounds(&rounds), _isMuted(isMuted) {}

    LogMute(LogMute const&) = delete;
    LogMute& operator=(LogMute const&) = delete;
    ~LogMute() { _innermost = _before; }

private:
    friend class Log;

    /// For the log, which is locked then.
    static bool _drops(std::string_view text) {
        LogMute const* const mute = _innermost;
        return mute && (!mute->_rounds || mute->_rounds->_isRepeated(text)) && mute->_isMuted;
    }

    static inline constinit thread_local LogMute const* _innermost = nullptr;

    LogMute const* const _before;
    LogRounds* const _rounds = nullptr;
    bool const _isMuted;
};

} // namespace ovs

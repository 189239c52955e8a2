#pragma once

#include "ovs/OStream.h"

#include <atomic>
#include <cstdint>

/// A log statement: `OVS_LOG_ERROR("fs/zip") << "cannot open " << path;`
///
/// Below the threshold it costs one comparison and evaluates none of its operands. It never allocates,
/// and any thread may use it at any time, static initialisation included.
#define OVS_LOG(level, module)                                                                               \
    !::ovs::Log::isEnabled(level)                                                                            \
        ? (void)0                                                                                            \
        : ::ovs::detail::LogStatement() & ::ovs::LogMsgBody(level, module).stream()

#define OVS_LOG_FATAL(module) OVS_LOG(::ovs::MSG_FATAL, module)
#define OVS_LOG_CRITICAL(module) OVS_LOG(::ovs::MSG_CRITICAL, module)
#define OVS_LOG_ERROR(module) OVS_LOG(::ovs::MSG_ERROR, module)
#define OVS_LOG_WARNING(module) OVS_LOG(::ovs::MSG_WARNING, module)
#define OVS_LOG_REPORT(module) OVS_LOG(::ovs::MSG_REPORT, module)
#define OVS_LOG_INFO(module) OVS_LOG(::ovs::MSG_INFO, module)
#define OVS_LOG_DEBUG(module) OVS_LOG(::ovs::MSG_DEBUG, module)

namespace ovs {

class LogTracer;

/// Levels travel as plain ints, because scripts and settings supply them too.
enum LogLevel : int {
    MSG_FATAL,
    MSG_CRITICAL,
    MSG_ERROR,
    MSG_WARNING,
    MSG_REPORT,
    MSG_INFO,
    MSG_DEBUG,
    MSG_NONE, ///< no level: an unknown name, or an output without an open message
};

/// The channel of the core runtime itself.
inline constexpr char const* coreLogChannel = "OVS";

/// Collects one message in the log's shared buffer, which it keeps locked for as long as it lives.
class LogStreamHdl final : public OSTREAM_HDL {
public:
    LogStreamHdl();
    ~LogStreamHdl() override;
    LogStreamHdl(LogStreamHdl const&) = delete;
    LogStreamHdl& operator=(LogStreamHdl const&) = delete;

    /// Drops what doesn't fit.
    void write(char const* text, size_t length) override;

    /// Cuts the next line out of the text; false when none is left. Even an empty text has one line.
    bool nextLine();
    char const* currentLine() const { return _line; }

private:
    LogStreamHdl* _enclosing; ///< the message whose operand is logging this one, if any
    char* _text;
    char* _end;
    char* _line = nullptr;
    char* _scan;
};

/// One message, built on the caller's stack. Tracers see it once for each of its lines.
class LogMsgBody final : public OSTREAM_BASE {
public:
    LogMsgBody(int level, char const* module, char const* file = nullptr, int line = 0);

    OSTREAM_BASE& stream() { return *this; }

    int level() const { return _level; }
    char const* module() const { return _module; }
    char const* file() const { return _file; }
    int line() const { return _line; }
    /// Milliseconds since the log started.
    uint32_t time() const { return _time; }
    uint32_t sequence() const { return _sequence; }
    /// The line being delivered, without its line feed.
    char const* text() const { return _handle.currentLine(); }

private:
    friend class Log;

    int _level;
    char const* _module;
    char const* _file;
    int _line;
    uint32_t _time = 0;
    uint32_t _sequence = 0;
    LogStreamHdl _handle;
};

/// The process's one diagnostic channel: a threshold and a list of tracers. It needs no start-up.
///
/// Tracers run on the logging thread, one message at a time. The message buffer is locked before the
/// tracer list, and while a statement's operands are evaluated, so operands shouldn't take locks.
class Log {
public:
    static constexpr size_t messageBufferSize = 4096;

    /// The least important level that is still logged; only Fatal until somebody raises it.
    static int level() { return _level.load(std::memory_order_relaxed); }
    static void setLevel(int level) { _level.store(level, std::memory_order_relaxed); }
    static bool isEnabled(int messageLevel) { return level() >= messageLevel; }

    /// Stamps the message and hands each of its lines to every tracer, in the order they were added.
    static void trace(LogMsgBody& message);

    /// The tracer stays the caller's, and must be removed before it dies.
    static void addTracer(LogTracer* tracer);
    static void removeTracer(LogTracer* tracer);

    /// Ignores case; MSG_NONE for a null or unknown name.
    static int levelFromName(char const* name);
    /// Both take a level outside the range for the nearest valid one.
    static char const* levelName(int level);
    static char const* paddedLevelName(int level);

    /// Recursive. While it is held no other thread logs, so a tracer's state can be changed safely.
    static char* lockMessageBuffer();
    static void unlockMessageBuffer();

private:
    /// The link that points to the tracer, or the null one that ends the list.
    static LogTracer** _findLink(LogTracer const* tracer);

    static inline std::atomic<int> _level = MSG_FATAL;
};

/// Keeps other threads out of the log for a scope.
class LogLock {
public:
    LogLock() { Log::lockMessageBuffer(); }
    ~LogLock() { Log::unlockMessageBuffer(); }
    LogLock(LogLock const&) = delete;
    LogLock& operator=(LogLock const&) = delete;
};

/// printf-style messages on the channel "OVS". Info and Debug are never logged this way.
[[gnu::format(printf, 2, 3)]] void logF(int level, char const* format, ...);
[[gnu::format(printf, 1, 2)]] void logErrorF(char const* format, ...);
[[gnu::format(printf, 1, 2)]] void logWarningF(char const* format, ...);
[[gnu::format(printf, 1, 2)]] void logReportF(char const* format, ...);

namespace detail {

/// Ends a log statement: `&` binds more loosely than `<<`, so it sees the finished message.
struct LogStatement {
    void operator&(OSTREAM_BASE& message) const { Log::trace(static_cast<LogMsgBody&>(message)); }
};

} // namespace detail
} // namespace ovs

/*
 * Builds log messages in one shared buffer and delivers them line by line to a linked list of
 * tracers. Constructing a LogMsgBody locks the buffer through its LogStreamHdl, the operands
 * append text with write, and Log::trace then stamps the message, cuts it into lines and calls the
 * tracers. The buffer is released when the message is destroyed at the end of the statement. One
 * recursive mutex guards the buffer and the chain of nested messages, another the tracer list and
 * the sequence counter.
 */
#include "ovs/Log.h"

#include "ovs/LogMute.h"
#include "ovs/LogTracer.h"
#include "str/CString.h"
#include "thread/Clock.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <utility>

namespace ovs {
namespace {

// Both tables are indexed by LogLevel, so their order must follow the enum. MSG_NONE has no entry.
constexpr char const* logLevelNames[] = {"Fatal", "Critical", "Error", "Warning", "Report", "Info", "Debug"};
constexpr char const* logLevelVisualNames[] = {"Fatal ####", "Critic ###", "Error  ###", "Warning ##",
                                               "Report    ", "Info      ", "Debug     "};

// Unlike a CriticalSection these mutexes are never destroyed, so static destructors can log in any order.

constinit std::recursive_mutex messageBufferMutex;
constinit char messageBuffer[Log::messageBufferSize] = {};
constinit LogStreamHdl* innermostMessage = nullptr;

constinit std::recursive_mutex tracerListMutex;
constinit LogTracer* firstTracer = nullptr;
constinit uint32_t nextSequence = 0;

// Kept for the terminator: message text ends at or before this byte.
constexpr char* lastBufferByte = messageBuffer + Log::messageBufferSize - 1;

/// Of a line; a tab is none. In UTF-8 those beyond ASCII are two bytes, of which this finds the first.
bool isControl(char const& character) {
    constexpr char del = 0x7F;
    // The parameter is a reference because this test reads the byte after the character. For the
    // last character of a line that is the terminator or the '\r', so the read stays inside the
    // buffer.
    return (character < ' ' && character != '\t') || character == del ||
           (character == '\xC2' && (&character)[1] < '\xA0');
}

[[gnu::format(printf, 2, 0)]] void logFormatted(int level, char const* format, va_list arguments) {
    if (format && level < MSG_INFO && Log::isEnabled(level)) {
        char text[Log::messageBufferSize];
        std::vsnprintf(text, sizeof text, format, arguments);
        OVS_LOG(level, coreLogChannel) << text;
    }
}

} // namespace

LogStreamHdl::LogStreamHdl() {
    char* const buffer = Log::lockMessageBuffer();
    // Other threads wait at the lock, so a message found here belongs to this thread and is still
    // evaluating its operands. If its text ends at offset 20, the new one starts at 21, behind the
    // terminator. In a full buffer the new one starts on the last byte and stays empty.
    _enclosing = std::exchange(innermostMessage, this);
    // An operand that logs must not overwrite the message it is part of, so its text goes behind that one.
    _text = _enclosing ? std::min(_enclosing->_end + 1, lastBufferByte) : buffer;
    _end = _scan = _text;
    *_end = '\0';
}

LogStreamHdl::~LogStreamHdl() {
    innermostMessage = _enclosing;
    Log::unlockMessageBuffer();
}

void LogStreamHdl::write(char const* text, size_t length) {
    _end = std::copy_n(text, std::min<size_t>(length, lastBufferByte - _end), _end);
    *_end = '\0';
}

bool LogStreamHdl::nextLine() {
    // _line is null only before the first call, which is how an empty text still gives one line.
    if (_line && _scan >= _end) {
        return false;
    }
    _line = _scan;
    char* const lineEnd = std::find(_scan, _end, '\n');
    *lineEnd = '\0';
    // Some texts come from a server, and the log may go to a terminal. A line may end with "\r\n".
    char* const textEnd = lineEnd > _line && lineEnd[-1] == '\r' ? lineEnd - 1 : lineEnd;
    std::replace_if(_line, textEnd, isControl, '?');
    // Without a line feed this lands one past _end, which ends the next call. "a\n" gives just
    // "a", since _scan then equals _end, while "a\n\nb" gives "a", an empty line and "b".
    _scan = lineEnd + 1;
    return true;
}

// The base receives a reference to _handle before that member is constructed, which works because
// it only stores the address. Constructing _handle is what locks the message buffer.
LogMsgBody::LogMsgBody(int level, char const* module, char const* file, int line)
    : OSTREAM_BASE(_handle),
      _level(level),
      _module(module ? module : "<none>"),
      _file(file ? file : "None"),
      _line(file ? line : 0) {}

void Log::trace(LogMsgBody& message) {
    std::lock_guard const lock(tracerListMutex);
    message._time = static_cast<uint32_t>(timer::getMilliseconds());
    // Counted once per message, so all its lines share one number. Doing it under the lock makes
    // the numbers follow the order of delivery.
    message._sequence = nextSequence++;
    while (message._handle.nextLine()) {
        // Fatal and Critical lines skip the mute check altogether, so they aren't remembered in a
        // LogRounds either.
        if (message._level > MSG_CRITICAL && LogMute::_drops(message.text())) {
            continue;
        }
        for (LogTracer* tracer = firstTracer; tracer; tracer = tracer->_next) {
            tracer->trace(message);
        }
    }
}

// Returns the address of a pointer, either firstTracer or some tracer's _next, so adding and
// removing need no special case for the head or an empty list. Call it with the list locked.
LogTracer** Log::_findLink(LogTracer const* tracer) {
    LogTracer** link = &firstTracer;
    while (*link && *link != tracer) {
        link = &(*link)->_next;
    }
    return link;
}

void Log::addTracer(LogTracer* tracer) {
    {
        std::lock_guard const lock(tracerListMutex);
        LogTracer** link = _findLink(tracer);
        // Adding a tracer twice changes nothing, and onRegister isn't called again.
        if (*link) {
            return;
        }
        tracer->_next = nullptr;
        *link = tracer;
    }
    // Called after the list is unlocked because onRegister may log, as LogTracerFile's does. That
    // locks the message buffer, which must come before the list, or two threads could deadlock.
    tracer->onRegister();
}

void Log::removeTracer(LogTracer* tracer) {
    tracer->onUnregister();
    std::lock_guard const lock(tracerListMutex);
    if (LogTracer** link = _findLink(tracer); *link) {
        *link = tracer->_next;
    }
}

int Log::levelFromName(char const* name) {
    for (int level = MSG_FATAL; name && level <= MSG_DEBUG; ++level) {
        if (str::compareI(name, logLevelNames[level]) == 0) {
            return level;
        }
    }
    return MSG_NONE;
}

char const* Log::levelName(int level) {
    // MSG_NONE therefore reads "Debug", and a negative level "Fatal".
    return logLevelNames[std::clamp<int>(level, MSG_FATAL, MSG_DEBUG)];
}

char const* Log::paddedLevelName(int level) {
    return logLevelVisualNames[std::clamp<int>(level, MSG_FATAL, MSG_DEBUG)];
}

char* Log::lockMessageBuffer() {
    messageBufferMutex.lock();
    return messageBuffer;
}

void Log::unlockMessageBuffer() {
    messageBufferMutex.unlock();
}

void logF(int level, char const* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logFormatted(level, format, arguments);
    va_end(arguments);
}

void logErrorF(char const* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logFormatted(MSG_ERROR, format, arguments);
    va_end(arguments);
}

void logWarningF(char const* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logFormatted(MSG_WARNING, format, arguments);
    va_end(arguments);
}

void logReportF(char const* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logFormatted(MSG_REPORT, format, arguments);
    va_end(arguments);
}

} // namespace ovs

/*
 * Passes log lines on to the debug output or to standard output, one call of trace for each line.
 * The life notices of the verbose tracer are printed directly and not logged, so they don't depend
 * on the log's threshold or on the tracer being registered.
 */
#include "ovs/ConsoleTracers.h"

#include "crt/Output.h"
#include "str/CString.h"

#include <cstdio>
#include <cstring>

namespace ovs {
namespace {

constexpr size_t debuggerLineSize = 1024;
constexpr char cutLineEnding[] = "..\n";

} // namespace

void LogTracerDebugger::trace(LogMsgBody& message) {
    char line[debuggerLineSize];
    if (str::snprintf(line, sizeof line, "%s: %s> %s\n", Log::paddedLevelName(message.level()),
                      message.module(), message.text()) < 0) {
        // A negative result is taken as a cut line. The ending's 4 bytes, terminator included,
        // replace line[1020] to line[1023], so the next output still starts on a new line.
        std::memcpy(line + sizeof line - sizeof cutLineEnding, cutLineEnding, sizeof cutLineEnding);
    }
    crt::detail::debugOutput(message.module(), line);
}

LogTracerSimpleCout::LogTracerSimpleCout(bool verbose) : _verbose(verbose) {
    _notice(">>> LOG_TRACER_SIMPLE_COUT created >>>");
}

LogTracerSimpleCout::~LogTracerSimpleCout() {
    _notice("<<< LOG_TRACER_SIMPLE_COUT destroyed <<<");
}

void LogTracerSimpleCout::onRegister() {
    _notice(">>> LOG_TRACER_SIMPLE_COUT registred >>>");
}

void LogTracerSimpleCout::onUnregister() {
    _notice("<<< LOG_TRACER_SIMPLE_COUT unregistered <<<");
}

void LogTracerSimpleCout::trace(LogMsgBody& message) {
    std::printf("%u [%s]: <%s>: %s(%d): %s\n", message.time(), message.module(),
                Log::levelName(message.level()), message.file(), message.line(), message.text());
}

void LogTracerSimpleCout::onNestedMessage() {
    std::puts("LOG_TRACER_SIMPLE_COUT::warning: second log message received while tracing");
}

void LogTracerSimpleCout::_notice(char const* text) const {
    if (_verbose) {
        std::puts(text);
    }
}

LogTracerPrintf::LogTracerPrintf(bool registerNow) : _registered(registerNow) {
    if (_registered) {
        Log::addTracer(this);
    }
}

LogTracerPrintf::~LogTracerPrintf() {
    // The flag records only what the constructor did. A tracer made with false and added by its
    // owner must also be removed by that owner.
    if (_registered) {
        Log::removeTracer(this);
    }
}

} // namespace ovs

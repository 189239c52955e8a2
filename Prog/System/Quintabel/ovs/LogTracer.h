#pragma once

#include "ovs/Log.h"

namespace ovs {

/// A sink of the log; see `Log::addTracer`.
class LogTracer {
public:
    LogTracer() = default;
    LogTracer(LogTracer const&) = delete;
    LogTracer& operator=(LogTracer const&) = delete;
    virtual ~LogTracer() = default;

    /// Called just after the tracer has joined the log, and just before it leaves.
    virtual void onRegister() {}
    virtual void onUnregister() {}

    /// Receives one line, on the thread that logs it. Must not log.
    virtual void trace(LogMsgBody& message) = 0;

    /// For a sender whose message has come up in the middle of another. The log itself never calls it.
    virtual void onNestedMessage() {}

private:
    friend class Log;

    LogTracer* _next = nullptr;
};

} // namespace ovs

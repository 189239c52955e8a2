#pragma once

#include "ovs/LogTracer.h"

namespace ovs {

/// Writes each line, cut at 1024 bytes, to the platform's debug output.
class LogTracerDebugger : public LogTracer {
public:
    void trace(LogMsgBody& message) override;
};

/// Writes each line to standard output; a verbose one also tells about its own life.
class LogTracerSimpleCout final : public LogTracer {
public:
    explicit LogTracerSimpleCout(bool verbose);
    ~LogTracerSimpleCout() override;

    void onRegister() override;
    void onUnregister() override;
    void trace(LogMsgBody& message) override;
    void onNestedMessage() override;

private:
    void _notice(char const* text) const;

    bool _verbose;
};

/// The tracers of other platforms' consoles, which print nothing on this one.
class LogTracerOutput : public LogTracer {
public:
    void trace(LogMsgBody&) override {}
};

class LogTracerPrettyPrintf final : public LogTracerOutput {};

/// Can join the log by itself, and then leaves it when it dies.
class LogTracerPrintf final : public LogTracerOutput {
public:
    explicit LogTracerPrintf(bool registerNow);
    ~LogTracerPrintf() override;

private:
    bool _registered;
};

} // namespace ovs

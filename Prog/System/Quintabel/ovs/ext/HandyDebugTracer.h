#pragma once

#include "crt/Component.h"
#include "ovs/ConsoleTracers.h"

#include <array>

namespace ovs::ext {

/// The game's tracer: it filters lines by a level for each channel, writes those that pass to the debug
/// output, and hands them to a second tracer. It is in the log while the component runs. Any thread may
/// configure it.
///
/// Channels are told apart by the low byte of their CRC-32, so two of them may share a level.
class HandyDebugTracer final : public LogTracerDebugger, public crt::Component<HandyDebugTracer> {
public:
    static constexpr char const* componentName = "HandyDebugTracer";

    /// The level of all channels that have none of their own; Report at first.
    void setDefaultLevel(int level);
    void setModuleLevel(char const* module, int level);

    /// The remote tracer stays the caller's and is not itself in the log; null for none.
    void setRemoteTracer(LogTracer* tracer);

    bool isRegistered() const { return _registered; }

    void onRegister() override { _registered = true; }
    void onUnregister() override { _registered = false; }
    void trace(LogMsgBody& message) override;

private:
    friend Component;

    struct Channel {
        int8_t level = MSG_REPORT;
        bool isExplicit = false;
    };

    HandyDebugTracer();
    ~HandyDebugTracer() override;

    Channel& _channel(char const* module);

    std::array<Channel, 256> _channels;
    LogTracer* _remote = nullptr;
    std::atomic<bool> _registered = false;
};

} // namespace ovs::ext

/*
 * Each message is checked against the level held in its module's slot; one that passes goes to the
 * debugger output and then to the remote tracer, if one is set.
 */
#include "ovs/ext/HandyDebugTracer.h"

#include "cstl/Crc32.h"

namespace ovs::ext {

HandyDebugTracer::HandyDebugTracer() {
    Log::addTracer(this);
}

HandyDebugTracer::~HandyDebugTracer() {
    if (_registered) {
        Log::removeTracer(this);
    }
}

void HandyDebugTracer::setDefaultLevel(int level) {
    LogLock const lock;
    for (Channel& channel : _channels) {
        if (!channel.isExplicit) {
            channel.level = static_cast<int8_t>(level);
        }
    }
}

// The flag shields this slot from later calls of `setDefaultLevel`, and no method here clears it.
void HandyDebugTracer::setModuleLevel(char const* module, int level) {
    LogLock const lock;
    _channel(module) = {static_cast<int8_t>(level), true};
}

void HandyDebugTracer::setRemoteTracer(LogTracer* tracer) {
    LogLock const lock;
    _remote = tracer;
}

void HandyDebugTracer::trace(LogMsgBody& message) {
    // A channel level of 3 lets messages of level 3 through and drops those of 4.
    if (_channel(message.module()).level < message.level()) {
        return;
    }
    LogTracerDebugger::trace(message);
    if (_remote) {
        _remote->trace(message);
    }
}

HandyDebugTracer::Channel& HandyDebugTracer::_channel(char const* module) {
    return _channels[typeIdOfName(module) % _channels.size()];
}

} // namespace ovs::ext

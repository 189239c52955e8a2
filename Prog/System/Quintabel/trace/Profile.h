#pragma once

#include "thread/Thread.h"
#include "trace/Recorder.h"

// Events about threads and memory for the profiler's monitor. They do nothing while no Recorder is installed.
namespace tq::profile {

/// The size that a pool without a range of its own reports.
inline constexpr size_t unboundedSize = 0xFFFFFFFF;

inline void writeThreadName(char const* name, thread::ThreadId threadId, uint8_t flag) {
    tq::detail::record<&Recorder::writeThreadName>(name, threadId, flag);
}

inline void nameCurrentThread(char const* name, uint8_t flag = 0) {
    writeThreadName(name, thread::getCurrentThreadId(), flag);
}

inline void writeThreadEnd() {
    tq::detail::record<&Recorder::writeThreadEnd>();
}

inline void onAlloc(void const* codeAddr, uint32_t poolId, void const* block, size_t size) {
    tq::detail::record<&Recorder::onAlloc>(codeAddr, poolId, block, size);
}

inline void onRealloc(void const* codeAddr, uint32_t poolId, void const* newBlock, size_t size,
                      void const* oldBlock) {
    tq::detail::record<&Recorder::onRealloc>(codeAddr, poolId, newBlock, size, oldBlock);
}

inline void onFree(void const* codeAddr, uint32_t poolId, void const* block) {
    tq::detail::record<&Recorder::onFree>(codeAddr, poolId, block);
}

inline void onSizedFree(void const* codeAddr, uint32_t poolId, void const* block, size_t size) {
    tq::detail::record<&Recorder::onSizedFree>(codeAddr, poolId, block, size);
}

inline void onPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                          char const* className, char const* name) {
    tq::detail::record<&Recorder::onPoolCreated>(poolId, parentId, start, size, className, name);
}

inline void onWrappingPoolCreated(uint32_t poolId, uint32_t parentId, uint32_t hostId, char const* className,
                                  char const* name) {
    tq::detail::record<&Recorder::onWrappingPoolCreated>(poolId, parentId, hostId, className, name);
}

inline void onUnboundedPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                                   char const* className, char const* name) {
    tq::detail::record<&Recorder::onUnboundedPoolCreated>(poolId, parentId, start, size, className, name);
}

inline void onPoolDestroyed(uint32_t poolId) {
    tq::detail::record<&Recorder::onPoolDestroyed>(poolId);
}

/// The kernel brackets every frame with these. The stream has no record for frames, so they write nothing.
inline void beginFrame() {}
inline void endFrame() {}

} // namespace tq::profile

#pragma once

#include "tq/Mode.h"
#include "trace/Recorder.h"

namespace tq::transport {

/// Encodes the instrumented code's events, and hands them to a mode while it has one. Any thread may record
/// at any time.
class StreamRecorder final : public Recorder {
public:
    void open(Mode& mode) { _mode = &mode; }

    /// Returns once no thread is using the mode any more.
    void close();

    void writeModuleInfo(uint8_t flag, uint32_t word, char const* name, char const* uid);
    void writeStopMark(uint8_t flag, uint32_t word);

    void enter(void const* codeAddr) override;
    void enterNamed(char const* name, uintptr_t threadId, uint64_t time) override;
    void leave() override;
    void writeThreadName(char const* name, uintptr_t threadId, uint8_t flag) override;
    void writeThreadEnd() override;
    void onAlloc(void const* codeAddr, uint32_t poolId, void const* block, size_t size) override;
    void onRealloc(void const* codeAddr, uint32_t poolId, void const* newBlock, size_t size,
                   void const* oldBlock) override;
    void onFree(void const* codeAddr, uint32_t poolId, void const* block) override;
    void onSizedFree(void const* codeAddr, uint32_t poolId, void const* block, size_t size) override;
    void onPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                       char const* className, char const* name) override;
    void onWrappingPoolCreated(uint32_t poolId, uint32_t parentId, uint32_t hostId, char const* className,
                               char const* name) override;
    void onUnboundedPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                                char const* className, char const* name) override;
    void onPoolDestroyed(uint32_t poolId) override;

private:
    struct alignas(cacheLineSize) WriterCount {
        std::atomic<uint32_t> value = 0;
    };

    /// For the calling thread, now.
    void _write(RecordKind kind, Fields const& payload);
    void _write(Record const& record);

    std::atomic<Mode*> _mode = nullptr;
    /// The threads that are inside the mode, spread over several counters so that they don't contend for one.
    WriterCount _writers[32];
};

} // namespace tq::transport

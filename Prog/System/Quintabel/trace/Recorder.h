#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>

namespace tq {

/// Where instrumented code sends its events. The profiler, which lies far above the core, installs one while
/// its transport runs; the rest of the time an event costs one load.
///
/// Events arrive on any thread, also from inside pools and before the default pool exists, so a recorder
/// never allocates from a pool. It must stay usable after it is uninstalled, since an event may be on its
/// way.
class Recorder {
public:
    static Recorder* current() { return _current.load(std::memory_order_acquire); }

    /// Null switches recording off.
    static void install(Recorder* recorder) { _current.store(recorder, std::memory_order_release); }

    virtual void enter(void const* codeAddr) = 0;
    virtual void enterNamed(char const* name, uintptr_t threadId, uint64_t time) = 0;
    virtual void leave() = 0;

    virtual void writeThreadName(char const* name, uintptr_t threadId, uint8_t flag) = 0;
    virtual void writeThreadEnd() = 0;

    virtual void onAlloc(void const* codeAddr, uint32_t poolId, void const* block, size_t size) = 0;
    virtual void onRealloc(void const* codeAddr, uint32_t poolId, void const* newBlock, size_t size,
                           void const* oldBlock) = 0;
    virtual void onFree(void const* codeAddr, uint32_t poolId, void const* block) = 0;
    virtual void onSizedFree(void const* codeAddr, uint32_t poolId, void const* block, size_t size) = 0;

    virtual void onPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                               char const* className, char const* name) = 0;
    virtual void onWrappingPoolCreated(uint32_t poolId, uint32_t parentId, uint32_t hostId,
                                       char const* className, char const* name) = 0;
    virtual void onUnboundedPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                                        char const* className, char const* name) = 0;
    virtual void onPoolDestroyed(uint32_t poolId) = 0;

protected:
    ~Recorder() = default;

private:
    static inline constinit std::atomic<Recorder*> _current{nullptr};
};

namespace detail {

/// Passes one event to the recorder, if there is one.
template <auto event, class... Args>
void record(Args... args) {
    if (Recorder* const recorder = Recorder::current()) [[unlikely]] {
        (recorder->*event)(args...);
    }
}

} // namespace detail
} // namespace tq

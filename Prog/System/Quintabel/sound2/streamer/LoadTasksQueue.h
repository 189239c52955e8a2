#pragma once

#include "fs/async/FileHandle.h"
#include "fs/async/Handler.h"
#include "sound2/MTSafeQueue.h"
#include "sound2/streamer/ChunkStore.h"
#include "thread/CountedCondition.h"

namespace sound2 {

/// Fills reserved slots from the chunks file, with one read in flight at a time. The updating thread queues
/// tasks and starts a chain of reads; the file driver's thread carries the chain on until no task is left.
class StreamerCommon_LoadTasksQueue final : private fs::async::Handler {
public:
    static constexpr uint32_t capacity = 96;
    static constexpr uint32_t chunksPerRead = streamReadBlockSize / streamChunkSize;

    /// A file that can't be opened is logged, and counts as empty.
    StreamerCommon_LoadTasksQueue(char const* path, ChunkStore& store);

    /// Waits for the read in flight.
    ~StreamerCommon_LoadTasksQueue() override;

    bool isOpen() const { return static_cast<bool>(_file); }
    uint32_t fileSize() const;

    uint32_t freeTaskSlots() const { return _tasks.freeCount(); }
    uint32_t freeReadSlots() const {
        return capacity / chunksPerRead - (capacity - freeTaskSlots()) / chunksPerRead;
    }

    /// There must be a free task slot, and the file must have the chunk. One that is tried again is read
    /// alone, in case a chunk behind it is to blame, and isn't logged again.
    void push(uint32_t address, ChunkStore::Slot slot, bool isRetry) {
        _tasks.tryPush({address, slot, isRetry});
    }

    /// Starts a chain unless one is running.
    void kick();

private:
    struct Task {
        uint32_t address;
        ChunkStore::Slot slot;
        bool isRetry;
    };

    /// Ends the chain when it answers false.
    bool _takeNextTask();
    void _startRead();
    bool _tryStartRead();
    void _failCurrentTask();
    void _removeRequest();

    void onComplete(fs::async::File*, fs::async::Request* request, uintptr_t) override;
    void onError(fs::async::File*, fs::async::Request*, uintptr_t) override;

    ChunkStore& _store;
    fs::async::FileHandle _file;
    MTSafeQueue<Task, capacity> _tasks;
    std::atomic<bool> _isStopping = false;

    /// Whoever takes this runs the chain, and owns the members below until it ends.
    thread::CountedCondition _idle{1};
    Task _currentTask{};
    fs::async::Request* _readRequest = nullptr;
    alignas(16) std::byte _readBuffer[streamReadBlockSize];
};

} // namespace sound2

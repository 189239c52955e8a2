/*
 * Serves queued chunk loads through a chain of asynchronous reads. `kick` takes the single count
 * of `_idle`, and with it sole use of the current task, the request and the buffer; the file
 * callbacks then carry the chain on. A finished read serves the tasks that follow for as long as
 * its bytes cover them, and the first one they don't cover begins the next read. The count goes
 * back when no task is left.
 */
#include "sound2/streamer/LoadTasksQueue.h"

#include "fs/async/File.h"
#include "fs/async/Request.h"
#include "ovs/Log.h"
#include "sound2/LogChannels.h"

#include <algorithm>

namespace sound2 {

StreamerCommon_LoadTasksQueue::StreamerCommon_LoadTasksQueue(char const* path, ChunkStore& store)
    : _store(store), _file(path) {
    if (!_file) {
        OVS_LOG_ERROR(engineChannel) << "Can't open sound chunks file: " << path;
    }
}

StreamerCommon_LoadTasksQueue::~StreamerCommon_LoadTasksQueue() {
    // Set before the wait, so that the chain ends with the read in flight and not with the whole
    // queue. Tasks still queued are dropped.
    _isStopping = true;
    _idle.wait();
    _removeRequest();
}

uint32_t StreamerCommon_LoadTasksQueue::fileSize() const {
    return _file ? _file->getSize() : 0;
}

void StreamerCommon_LoadTasksQueue::kick() {
    if (freeTaskSlots() < capacity && _idle.timedWait(0) && _takeNextTask()) {
        _startRead();
    }
}

bool StreamerCommon_LoadTasksQueue::_takeNextTask() {
    std::optional<Task> const task = _isStopping ? std::nullopt : _tasks.tryPop();
    if (!task) {
        // From here on another thread may own the chain's members, so the callers return without
        // touching them.
        _idle.post();
        return false;
    }
    _currentTask = *task;
    return true;
}

void StreamerCommon_LoadTasksQueue::_startRead() {
    while (!_tryStartRead()) {
        _failCurrentTask();
        if (!_takeNextTask()) {
            return;
        }
    }
}

bool StreamerCommon_LoadTasksQueue::_tryStartRead() {
    _removeRequest();
    uint32_t const offset = _currentTask.address * streamChunkSize;
    uint32_t const wanted = _currentTask.isRetry ? streamChunkSize : streamReadBlockSize;
    // Near the end of the file less is asked for: of 20000 bytes, address 2 starts at 16384 and
    // gets 3616.
    _readRequest = _file->readAsync(offset, std::min(wanted, fileSize() - offset), _readBuffer, this);
    if (!_readRequest) {
        return false;
    }
    _readRequest->start();
    return true;
}

void StreamerCommon_LoadTasksQueue::_failCurrentTask() {
    if (!_currentTask.isRetry) {
        OVS_LOG_ERROR(engineChannel) << "Streamer file read task failed for file \""
                                     << static_cast<void const*>(_file.get()) << "\"";
    }
    _store.failLoad(_currentTask.slot);
}

void StreamerCommon_LoadTasksQueue::_removeRequest() {
    if (_readRequest) {
        std::exchange(_readRequest, nullptr)->remove();
    }
}

void StreamerCommon_LoadTasksQueue::onComplete(fs::async::File*, fs::async::Request* request, uintptr_t) {
    uint32_t const firstAddress = _currentTask.address;
    std::span<std::byte const> const bytes(_readBuffer, request->getSize());
    do {
        // An address below the first one wraps around, and so lies beyond the bytes too.
        uint64_t const offset = uint64_t{_currentTask.address - firstAddress} * streamChunkSize;
        // A full block from address 10 has 49152 bytes, so it covers addresses up to 15; a task
        // for 16 starts a new read.
        if (offset >= bytes.size()) {
            _startRead();
            return;
        }
        std::span<std::byte> const slot = _store.data(_currentTask.slot);
        size_t const size = std::min<size_t>(streamChunkSize, bytes.size() - offset);
        std::fill(std::copy_n(bytes.begin() + offset, size, slot.begin()), slot.end(), std::byte{0});
        _store.finishLoad(_currentTask.slot, _currentTask.address);
    } while (_takeNextTask());
}

void StreamerCommon_LoadTasksQueue::onError(fs::async::File*, fs::async::Request*, uintptr_t) {
    // Only the task that began the read fails. Others it would have served are still queued, and
    // the next one begins a new read.
    _failCurrentTask();
    if (_takeNextTask()) {
        _startRead();
    }
}

} // namespace sound2

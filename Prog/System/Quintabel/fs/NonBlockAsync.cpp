/*
 * Loads a file with one asynchronous read and lets the caller poll for its end. No variable says
 * that a load is running: the poll and the cancellation ask the file for its number of active
 * requests. A failed read reaches the poll through `_failed`, which the error callback sets.
 */
#include "fs/NonBlockAsync.h"

#include "ovs/Log.h"

#include <algorithm>

namespace fs {

void NON_BLOCK_ASYNC::Close() {
    // The file is closed only after the read has let go of the caller's memory.
    CancelNonBlock();
    _file.close();
}

ErrorCode NON_BLOCK_ASYNC::LoadFileNonBlock(char const* path, void* destination, uint32_t maxSize) {
    OVS_LOG_REPORT("NonBlockAsync") << "Loading file " << path;
    if (!path) {
        return FS_ERROR_FILE_NOT_FOUND;
    }
    if (!destination) {
        return FS_ERROR_BAD_ARGUMENTS;
    }
    if (_file) {
        Close();
    }
    _file = async::FileHandle(path);
    if (!_file) {
        return FS_ERROR_FILE_NOT_FOUND;
    }

    // `Close` above may have set `_cancelled`, so it is cleared only here.
    _cancelled = false;
    _failed = false;
    _size = std::min(_file->getSize(), maxSize);
    if (_size == 0) {
        return FS_ERROR_IN_PROGRESS; // The first poll finds it complete.
    }
    async::Request* const request = _file->readAsync(0, _size, destination, this);
    if (!request) {
        _failed = true;
        return FS_ERROR_READ_FAULT;
    }
    request->start();
    return FS_ERROR_IN_PROGRESS;
}

ErrorCode NON_BLOCK_ASYNC::IsNonBlockComplete(uint32_t* done) {
    if (_cancelled) {
        return FS_ERROR_GENERAL;
    }
    ErrorCode outcome = FS_ERROR_IN_PROGRESS;
    if (_file && _file->getActiveRequests() == 0) {
        outcome = _failed ? FS_ERROR_READ_FAULT : FS_ERROR_NONE;
    }
    if (done) {
        *done = outcome == FS_ERROR_NONE ? _size : 0;
    }
    return outcome;
}

ErrorCode NON_BLOCK_ASYNC::CancelNonBlock() {
    _cancelled = true;
    // The read is not broken off but waited for, and the driver is pumped meanwhile.
    while (_file && _file->getActiveRequests() != 0) {
        _file->getDriver()->pump();
        std::this_thread::yield();
    }
    return FS_ERROR_NONE;
}

void NON_BLOCK_ASYNC::onError(async::File* file, async::Request* request, uintptr_t user) {
    HandlerAutoRemove::onError(file, request, user);
    _failed = true;
    request->remove();
}

} // namespace fs

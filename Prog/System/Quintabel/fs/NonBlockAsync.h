#pragma once

#include "fs/NonBlock.h"
#include "fs/async/FileHandle.h"

namespace fs {

/// Loads files through the mount table. It cannot save.
class NON_BLOCK_ASYNC final : public NON_BLOCK, private async::HandlerAutoRemove {
public:
    ~NON_BLOCK_ASYNC() override { Close(); }

    void Close() override;
    ErrorCode LoadFileNonBlock(char const* path, void* destination, uint32_t maxSize) override;
    ErrorCode SaveFileNonBlock(char const*, void const*, uint64_t) override { return FS_ERROR_UNSUPPORTED; }
    ErrorCode IsNonBlockComplete(uint32_t* done) override;
    ErrorCode CancelNonBlock() override;

private:
    void onError(async::File* file, async::Request* request, uintptr_t user) override;

    async::FileHandle _file;
    uint32_t _size = 0;
    bool _cancelled = false;
    /// Set by the driver's thread before it removes the request.
    std::atomic<bool> _failed = false;
};

} // namespace fs

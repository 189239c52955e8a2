#pragma once

#include "cstl/WeakHandle.h"
#include "fs/Constants.h"

namespace fs {

/// Moves one whole file at a time in the background. It belongs to the drive that handed it out, and one
/// thread at a time may use it.
class NON_BLOCK : public cstl::HandleTarget<NON_BLOCK> {
public:
    virtual ~NON_BLOCK() = default;

    /// Ends the transfer and closes its file. The object stays usable.
    virtual void Close() = 0;

    /// Both answer FS_ERROR_IN_PROGRESS when the transfer has begun; the memory must stay valid until it
    /// ends.
    virtual ErrorCode LoadFileNonBlock(char const* path, void* destination, uint32_t maxSize) = 0;
    virtual ErrorCode SaveFileNonBlock(char const* path, void const* source, uint64_t size) = 0;

    /// FS_ERROR_IN_PROGRESS until the transfer has ended, then its outcome. `done`, which may be null,
    /// receives the bytes moved so far.
    virtual ErrorCode IsNonBlockComplete(uint32_t* done) = 0;
    /// Returns when the memory is no longer touched.
    virtual ErrorCode CancelNonBlock() = 0;
};

} // namespace fs

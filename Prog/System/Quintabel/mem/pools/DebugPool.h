#pragma once

#include "mem/pools/WrappingPool.h"
#include "thread/CriticalSection.h"

#include <optional>

namespace mem::pools {

/// Keeps a list of its live blocks for a leak report, and fills memory so that its state shows in a debugger:
///
///     front guard | header | the caller's bytes | back guard | trailer
///
/// Guards read "memDbgTstPattern" and new bytes 0xFC. After a free the bytes are 0xFD and all around them
/// reads "already_deleted_". Nothing checks the guards. As thread-safe as its host.
class DebugPool final : public WrappingPool {
public:
    /// What a block without extra guards grows by, unless its alignment exceeds the header's four words.
    static constexpr size_t overheadPerBlock = 8 * sizeof(void*);

    /// The allocation to stop at. The settings are only kept, for a debugger's conditional breakpoints.
    struct BreakSettings {
        std::optional<uintptr_t> address;
        std::optional<uint32_t> number;
        std::optional<size_t> size;
    };

    DebugPool(PoolPtr const& host, char const* name, size_t frontGuard = 0, size_t backGuard = 0);

    /// Prints the leak report.
    ~DebugPool() override;

    /// `pool` if it is a DebugPool, otherwise null.
    static DebugPool* cast(Pool& pool);

    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

    /// Prints the live blocks, newest first, to the diagnostic output.
    void reportLeaks() const;

    /// These count each block with its back guard and trailer.
    size_t getBytesInUse() const;
    size_t getPeakBytesInUse() const;

    void setBreakAddress(uintptr_t address) { _break.address = address; }
    void setBreakNumber(uint32_t number) { _break.number = number; }
    void setBreakSize(size_t size) { _break.size = size; }
    BreakSettings const& getBreakSettings() const { return _break; }

private:
    struct Header;
    struct Trailer;

    size_t _userOffset(size_t alignment) const;
    size_t _trailerOffset(size_t size) const;
    size_t _hostSize(size_t size, size_t alignment) const;
    Trailer _describe(size_t size, size_t alignment, void const* codeAddr, unsigned type);

    /// Writes guards and bookkeeping around the caller's bytes, lists the block and returns those bytes.
    std::byte* _enlist(std::byte* hostBlock, Trailer const& trailer);

    /// Takes the block off the list, marks all around the caller's bytes as deleted and returns the host's
    /// block.
    std::byte* _retire(std::byte* user);

    size_t const _frontGuard;
    size_t const _backGuard;
    std::atomic<uint32_t> _allocationCounter{0};
    BreakSettings _break;

    mutable thread::CriticalSection _lock;
    Header* _newest = nullptr;
    size_t _bytesInUse = 0;
    size_t _peakBytesInUse = 0;
};

} // namespace mem::pools

#pragma once

#include "mem/PoolArray.h"
#include "part/ParticleState.h"

namespace part {

/// Holds the particles of all systems, in two blocks that take turns. In each frame every system copies its
/// survivors from the old block to the current one, so its particles always form one run without gaps. A run
/// stays readable through the next frame. UI thread only.
class ParticleBuffer {
public:
    /// Appends records behind the cursor. Its user writes no more of them than the buffer has room for.
    class Writer {
    public:
        explicit Writer(ParticleBuffer& buffer) : _buffer(buffer) {}

        /// Where the first record that is not committed yet lies.
        ParticleState* writePointer() const { return _buffer._cursor; }
        void commit();

        /// The records written since the last commit.
        uint32_t count = 0;

    private:
        ParticleBuffer& _buffer;
    };

    /// There is no room until the first switch.
    explicit ParticleBuffer(uint32_t capacity);

    /// Makes the other block the current one, and empty.
    void switchBlocks();

    uint32_t room() const { return static_cast<uint32_t>(_blockEnd - _cursor); }
    /// The switches so far.
    uint32_t frameCounter() const { return _frameCounter; }

private:
    mem::PoolArray<ParticleState> _blocks[2];
    uint32_t _frameCounter = 0;
    ParticleState* _cursor = nullptr;
    ParticleState* _blockEnd = nullptr;
};

} // namespace part

/*
 * Sets the shared cursor to the start of the other block at a switch, and moves it past a writer's
 * records at a commit, which also zeroes their count.
 */
#include "part/ParticleBuffer.h"

namespace part {

void ParticleBuffer::Writer::commit() {
    _buffer._cursor += std::exchange(count, 0);
}

ParticleBuffer::ParticleBuffer(uint32_t capacity)
    : _blocks{{mem::defaultPool(), capacity, mem::uninitialised},
              {mem::defaultPool(), capacity, mem::uninitialised}} {}

void ParticleBuffer::switchBlocks() {
    mem::PoolArray<ParticleState> const& block = _blocks[++_frameCounter % 2];
    _cursor = block.begin();
    _blockEnd = block.end();
}

} // namespace part

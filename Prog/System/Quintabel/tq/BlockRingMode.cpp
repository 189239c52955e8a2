#include "tq/BlockRingMode.h"

namespace tq::transport {

BlockRingMode::BlockRingMode(Pipe& pipe) : RingMode(pipe, "tq-AA_Thread") {
    _startWriter();
}

BlockRingMode::~BlockRingMode() {
    _isStopping = true;
    _wakeUp.post();
    wait();
}

void BlockRingMode::_commit(uint32_t position, uint32_t size) {
    while (size > 0) {
        uint32_t const piece = std::min(size, blockSize - position % blockSize);
        if ((_committedAt(position) += piece) == blockSize) {
            _wakeUp.post();
        }
        position += piece;
        size -= piece;
    }
}

void BlockRingMode::_deliver() {
    for (bool isLastRound = false; !isLastRound;) {
        _wakeUp.wait();
        isLastRound = _isStopping;
        while (_committedAt(_oldestPosition()) == blockSize) {
            _writeToPipe(_oldestPosition(), blockSize);
            _committedAt(_oldestPosition()) = 0;
            _freeOldest(blockSize);
        }
    }
    // Nobody is writing any more, so what the last block has is all at its start.
    _writeToPipe(_oldestPosition(), _committedAt(_oldestPosition()));
}

} // namespace tq::transport

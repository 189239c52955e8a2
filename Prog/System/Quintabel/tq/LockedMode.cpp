#include "tq/LockedMode.h"

namespace tq::transport {

bool LockedMode::write(Record const& record) {
    thread::ScopedLock const lock(_lock);
    uint8_t const reference = _findThread(record.threadId);

    cstl::ByteWriter out(_buffer);
    out.write(record.kind).write(reference);
    if (reference == 0) {
        out.write(record.threadId);
    }
    out.writeVarint(record.time - _lastTime).writeVarint(record.payload.size());
    record.payload.forEachPiece([&](cstl::Bytes piece) { out.writeBytes(piece); });
    if (!out.ok()) {
        return false;
    }

    _lastTime = record.time;
    if (reference == 0) {
        if (_introducedThreads.full()) {
            _introducedThreads.pop_back();
        }
        _introducedThreads.push_front(record.threadId);
    }
    _pipe.write(out.written());
    if (_flushesEachRecord) {
        _pipe.flush();
    }
    return true;
}

uint8_t LockedMode::_findThread(uint32_t threadId) const {
    for (uint32_t index = 0; index < _introducedThreads.size(); ++index) {
        if (_introducedThreads[index] == threadId) {
            return static_cast<uint8_t>(index + 1);
        }
    }
    return 0;
}

} // namespace tq::transport

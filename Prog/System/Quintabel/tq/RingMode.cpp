#include "tq/RingMode.h"

#include "thread/Thread.h"

namespace tq::transport {
namespace {

/// What the calling thread's last record has told the reader.
struct ThreadHistory {
    uint32_t streamNumber;
    uint32_t index;
    uint32_t threadId;
    uint64_t time;
    bool hasWritten;
};

constinit thread_local ThreadHistory history{};
constinit std::atomic<uint32_t> streamCount = 0;

} // namespace

RingMode::RingMode(Pipe& pipe, char const* threadName)
    : ThreadObject(thread::Priority::current(), thread::StackSize(thread::StackSize::minimumBytes),
                   threadName),
      _pipe(pipe),
      _streamNumber(++streamCount) {}

void RingMode::_startWriter() {
    if (start()) {
        _writerIsRunning.wait();
    } else {
        _isStopping = true;
    }
}

void RingMode::run() {
    _writerIsRunning.post();
    _deliver();
}

bool RingMode::write(Record const& record) {
    if (history.streamNumber != _streamNumber) {
        history = {_streamNumber, _nextThreadIndex++, 0, 0, false};
    }
    Fields header;
    header.fixed(record.kind);
    if (!history.hasWritten || history.threadId != record.threadId) {
        header.fixed(uint8_t{0}).fixed(record.threadId);
    }
    header.varint(history.index).varint(record.time - history.time).varint(record.payload.size());

    size_t const size = header.size() + record.payload.size();
    std::optional<uint32_t> const start = size <= bufferSize ? _reserve(size) : std::nullopt;
    if (!start) {
        return false;
    }
    history = {_streamNumber, history.index, record.threadId, record.time, true};

    uint32_t position = *start;
    auto const append = [&](cstl::Bytes piece) {
        _copyIn(std::exchange(position, position + piece.size()), piece);
    };
    header.forEachPiece(append);
    record.payload.forEachPiece(append);
    _commit(*start, size);
    return true;
}

std::optional<uint32_t> RingMode::_claim(uint32_t size, uint32_t freeingUnit) {
    uint32_t head = _head.load(std::memory_order_relaxed);
    for (uint32_t waitMicroseconds = 1; size <= bufferSize - head % freeingUnit && !_isStopping;) {
        if (_limit.load(std::memory_order_acquire) - head < size) {
            thread::sleepMicroseconds(waitMicroseconds++);
            head = _head.load(std::memory_order_relaxed);
        } else if (_head.compare_exchange_weak(head, head + size, std::memory_order_relaxed)) {
            return head;
        }
    }
    return std::nullopt;
}

void RingMode::_copyIn(uint32_t position, cstl::Bytes bytes) {
    size_t const untilEnd = std::min<size_t>(bytes.size(), bufferSize - position % bufferSize);
    std::ranges::copy(bytes.first(untilEnd), _at(position));
    std::ranges::copy(bytes.subspan(untilEnd), _ring);
}

void RingMode::_writeToPipe(uint32_t position, uint32_t size) {
    uint32_t const untilEnd = std::min(size, bufferSize - position % bufferSize);
    _pipe.write({_at(position), untilEnd});
    if (untilEnd < size) {
        _pipe.write({_ring, size - untilEnd});
    }
}

} // namespace tq::transport

/*
 * Turns each event into a record of a kind, a thread id, a time and a payload of fields, and
 * passes it to the mode that `open` set. The event methods only choose the kind and lay out the
 * payload; they all end in the `_write` that takes a Record, which counts the calling thread in
 * `_writers` while it uses the mode. `close` takes the mode away and waits for those counts to
 * fall to zero, after which the mode can be destroyed. Without a mode, an event is encoded and
 * then dropped.
 */
#include "tq/StreamRecorder.h"

#include "thread/Clock.h"
#include "thread/Thread.h"

namespace tq::transport {
namespace {

// The first field of every PoolEvent record. It tells the four layouts apart, so the values belong
// to the stream's format and must keep their order.
enum class PoolEvent : uint8_t { Destroyed, Created, WrappingCreated, UnboundedCreated };

/// The stream's sizes have 32 bits.
uint32_t clamped(size_t size) {
    // A larger size becomes UINT32_MAX instead of losing its upper bits: 0x100000010 would
    // otherwise be recorded as 16.
    return static_cast<uint32_t>(std::min<size_t>(size, UINT32_MAX));
}

} // namespace

// Must not be called from inside the mode's `write`, since the thread would then wait for its own
// count.
void StreamRecorder::close() {
    // Cleared before the counts are read. These atomics use the sequentially consistent default,
    // so a thread whose increment the loop misses is sure to load null; weaker orders would break
    // this.
    _mode = nullptr;
    for (WriterCount const& writers : _writers) {
        while (writers.value != 0) {
            thread::sleepMicroseconds(1);
        }
    }
}

void StreamRecorder::_write(Record const& record) {
    static constinit std::atomic<uint32_t> threadCount = 0;
    // Given out at a thread's first record and kept from then on. Threads 0 and 32 share counter
    // 0, which costs contention but stays correct, because the counter adds up its users.
    thread_local uint32_t const threadNumber = threadCount++;
    std::atomic<uint32_t>& writers = _writers[threadNumber % std::size(_writers)].value;

    // Counted before the mode is read, so that `close` either sees this thread or has already turned it away.
    ++writers;
    // Loaded once, so that a concurrent `close` can't put a null between the check and the call.
    if (Mode* const mode = _mode) {
        mode->write(record);
    }
    // Only after the write has returned, as the mode may be destroyed once the count is zero.
    --writers;
}

// The time is taken before delivery, so records of different threads may reach the mode out of
// time order.
void StreamRecorder::_write(RecordKind kind, Fields const& payload) {
    _write({kind, static_cast<uint32_t>(thread::getCurrentThreadId()),
            static_cast<uint64_t>(timer::getTicks()), payload});
}

void StreamRecorder::writeModuleInfo(uint8_t flag, uint32_t word, char const* name, char const* uid) {
    _write(RecordKind::Module, Fields().fixed(flag).fixed(word).string(name).string(uid));
}

void StreamRecorder::writeStopMark(uint8_t flag, uint32_t word) {
    _write(RecordKind::StopMark, Fields().fixed(flag).fixed(word));
}

void StreamRecorder::enter(void const* codeAddr) {
    _write(RecordKind::ScopeEnter, Fields().address(codeAddr));
}

void StreamRecorder::enterNamed(char const* name, uintptr_t threadId, uint64_t time) {
    _write({RecordKind::NamedScopeEnter, static_cast<uint32_t>(threadId), time, Fields().string(name)});
}

void StreamRecorder::leave() {
    _write(RecordKind::ScopeLeave, Fields());
}

// The thread to be named need not be the calling one, so the record is built here with the given
// id.
void StreamRecorder::writeThreadName(char const* name, uintptr_t threadId, uint8_t flag) {
    _write({RecordKind::ThreadName, static_cast<uint32_t>(threadId), static_cast<uint64_t>(timer::getTicks()),
            Fields().fixed(flag).string(name)});
}

void StreamRecorder::writeThreadEnd() {
    _write(RecordKind::ThreadEnd, Fields());
}

void StreamRecorder::onAlloc(void const* codeAddr, uint32_t poolId, void const* block, size_t size) {
    _write(RecordKind::Allocation,
           Fields().address(codeAddr).varint(poolId).address(block).varint(clamped(size)));
}

void StreamRecorder::onRealloc(void const* codeAddr, uint32_t poolId, void const* newBlock, size_t size,
                               void const* oldBlock) {
    _write(
        RecordKind::Reallocation,
        Fields().address(codeAddr).varint(poolId).address(newBlock).varint(clamped(size)).address(oldBlock));
}

void StreamRecorder::onFree(void const* codeAddr, uint32_t poolId, void const* block) {
    _write(RecordKind::Free, Fields().address(codeAddr).varint(poolId).address(block));
}

void StreamRecorder::onSizedFree(void const* codeAddr, uint32_t poolId, void const* block, size_t size) {
    _write(RecordKind::SizedFree,
           Fields().address(codeAddr).varint(poolId).address(block).varint(clamped(size)));
}

void StreamRecorder::onPoolCreated(uint32_t poolId, uint32_t parentId, void const* start, size_t size,
                                   char const* className, char const* name) {
    Fields payload;
    payload.fixed(PoolEvent::Created).varint(poolId).word(parentId).address(start).varint(clamped(size));
    _write(RecordKind::PoolEvent, payload.string(className).string(name));
}

void StreamRecorder::onWrappingPoolCreated(uint32_t poolId, uint32_t parentId, uint32_t hostId,
                                           char const* className, char const* name) {
    Fields payload;
    // The host's id stands where the other two creation events have a start and a size.
    payload.fixed(PoolEvent::WrappingCreated).varint(poolId).word(parentId).varint(hostId);
    _write(RecordKind::PoolEvent, payload.string(className).string(name));
}

void StreamRecorder::onUnboundedPoolCreated(uint32_t poolId, uint32_t parentId, void const* start,
                                            size_t size, char const* className, char const* name) {
    Fields payload;
    // Differs from `Created` in the encoding of the size, a word instead of a varint, so a reader
    // has to look at the event before it can parse the rest.
    payload.fixed(PoolEvent::UnboundedCreated)
        .varint(poolId)
        .word(parentId)
        .address(start)
        .word(clamped(size));
    _write(RecordKind::PoolEvent, payload.string(className).string(name));
}

void StreamRecorder::onPoolDestroyed(uint32_t poolId) {
    _write(RecordKind::PoolEvent, Fields().fixed(PoolEvent::Destroyed).varint(poolId));
}

} // namespace tq::transport

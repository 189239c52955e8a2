/*
 * Stores pose operations as records in one array of words, in the order they were pushed, and
 * hands them to runOperations. Both _push and append get their space from _reserve, which decides
 * what fits. _used and _capacity count fieldSize bytes for each word, whatever a word's real size,
 * so they are divided by fieldSize to index the buffer. A new program starts with begin, or its
 * records follow the old ones.
 */
#include "anim/OperationQueue.h"

#include "anim/detail/Operations.h"
#include "datacompile/AutoRegister.h"
#include "mem/New.h"

DATACOMPILE_REGISTER(anim::OperationQueue);

namespace anim {

using detail::fieldSize;
using detail::Opcode;
using detail::Word;

OperationQueue::OperationQueue(uint32_t capacity) : _buffer(nullptr), _used(0), _capacity(0) {
    begin(capacity);
}

OperationQueue::OperationQueue(datacompile::Input& in) : OperationQueue() {
    IMAGE_LAYOUT(OperationQueue, 12, (_buffer, 0), (_used, 4), (_capacity, 8));
    in.record(this);
}

OperationQueue::~OperationQueue() {
    begin(0);
}

void OperationQueue::begin(uint32_t capacity) {
    uint32_t const wordCount = capacity / fieldSize;
    // The capacity rounds down to whole fields: with fields of 4 bytes, 10 becomes 8. The buffer
    // is kept when that matches, and a failed allocation leaves 0.
    if (wordCount * fieldSize != _capacity) {
        mem::freeArray(mem::defaultPool(), _buffer);
        _buffer = mem::allocateArray<Word>(mem::defaultPool(), wordCount);
        _capacity = _buffer ? wordCount * fieldSize : 0;
    }
    begin();
}

bool OperationQueue::assign(OperationQueue const& other) {
    if (this == &other) {
        return true;
    }
    begin(other._capacity);
    return _capacity == other._capacity && append(other);
}

bool OperationQueue::append(OperationQueue const& other) {
    // Read before _reserve moves _used, which is the same field when a queue is appended to
    // itself.
    uint32_t const size = other._used;
    Word* const words = _reserve(size);
    if (words) {
        std::copy_n(other._buffer, size / fieldSize, words);
    }
    return words || size == 0;
}

void OperationQueue::swap(OperationQueue& other) {
    std::swap(_buffer, other._buffer);
    std::swap(_used, other._used);
    std::swap(_capacity, other._capacity);
}

bool OperationQueue::pushEmpty() {
    return _push(detail::EmptyOperation{Opcode::Empty});
}

bool OperationQueue::pushSample(Clip const& clip, NodeMapping const* mapping, float time, float delta) {
    if (clip.kind != Clip::Kind::Uniform && clip.kind != Clip::Kind::Linear) {
        return false;
    }
    Opcode const opcode = clip.kind == Clip::Kind::Uniform ? Opcode::SampleUniform : Opcode::SampleLinear;
    return _push(detail::SampleOperation{opcode, {&clip, mapping, time, delta}});
}

bool OperationQueue::pushBlend(float weight, BlendMode mode) {
    return _push(detail::BlendOperation{Opcode::Blend, weight, mode});
}

bool OperationQueue::pushFilter(FilterData const& filter) {
    return _push(detail::FilterOperation{Opcode::Filter, &filter});
}

void OperationQueue::resolve(Pose& output, std::span<std::byte> scratch) const {
    detail::runOperations({_buffer, _used / fieldSize}, output, scratch);
}

template <class Record>
bool OperationQueue::_push(Record const& record) {
    static_assert(sizeof(Record) <= Record::size / fieldSize * sizeof(Word));
    Word* const words = _reserve(Record::size);
    if (words) {
        std::memcpy(words, &record, sizeof(record));
    }
    return words != nullptr;
}

Word* OperationQueue::_reserve(uint32_t size) {
    Word* const start = _buffer + _used / fieldSize;
    // Written as a subtraction because _used + size could wrap, while _used stays within
    // _capacity. With a capacity of 20 and 12 used, a request for 12 zeroes the last two words and
    // sets _used to 20, so that later records are refused too.
    if (size > _capacity - _used) {
        std::fill_n(start, (_capacity - _used) / fieldSize, 0);
        _used = _capacity;
        return nullptr;
    }
    _used += size;
    return start;
}

} // namespace anim

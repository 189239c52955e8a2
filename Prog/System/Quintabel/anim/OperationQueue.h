#pragma once

#include "anim/BlendMode.h"
#include "cstl/ImageLayout.h"

#include <span>

namespace anim {

class Clip;
struct FilterData;
struct NodeMapping;
struct Pose;

/// A postfix program over poses, which nodes write and `resolve` runs. It always owns its buffer.
///
/// Sizes count four bytes for each field of a record, on every target, so that a capacity holds the same
/// records everywhere. What doesn't fit fills the rest of the queue with empty poses, and gives false.
class OperationQueue {
public:
    /// The capacity is 0 when there is no memory for it.
    explicit OperationQueue(uint32_t capacity = 0);
    /// Starts without a buffer: stored records would hold addresses that mean nothing here.
    explicit OperationQueue(datacompile::Input& in);
    OperationQueue(OperationQueue const&) = delete;
    OperationQueue& operator=(OperationQueue const&) = delete;
    ~OperationQueue();

    uint32_t used() const { return _used; }
    uint32_t capacity() const { return _capacity; }

    void begin() { _used = 0; }
    /// The same with another capacity, which may allocate.
    void begin(uint32_t capacity);

    /// Takes the capacity too. False when there is no memory for it.
    bool assign(OperationQueue const& other);
    bool append(OperationQueue const& other);
    void swap(OperationQueue& other);

    bool pushEmpty();
    /// `time` is clip time, and `delta` the signed step that led to it. A null mapping is the identity. A
    /// clip of an unknown kind pushes nothing.
    bool pushSample(Clip const& clip, NodeMapping const* mapping, float time, float delta);
    /// These two work on the topmost poses.
    bool pushBlend(float weight, BlendMode mode);
    bool pushFilter(FilterData const& filter);

    /// Runs the records, with `scratch` as the stack of poses. Only the last record writes `output`, which
    /// so stays as it is when the queue is empty, unbalanced, or too deep for `scratch`.
    void resolve(Pose& output, std::span<std::byte> scratch) const;

    /// Image hook.
    void _Destructor() { begin(0); }

private:
    template <class Record>
    bool _push(Record const& record);
    uintptr_t* _reserve(uint32_t size);

    uintptr_t* _buffer;
    uint32_t _used;
    uint32_t _capacity;
};

} // namespace anim

/*
 * Runs a queue of pose records in postfix order to compute one pose. Samples and empty poses are
 * pushed into equal slots of the scratch memory, blends and filters pop their inputs and push a
 * result, and the last record writes to the output instead of the stack. A record that lacks
 * inputs, an unknown opcode or a full stack ends the run early, and the output then keeps what it
 * held before.
 */
#include "anim/detail/Operations.h"

#include "anim/ClipLinear.h"
#include "anim/ClipUniform.h"
#include "anim/FilterNode.h"
#include "anim/PoseBlending.h"
#include "cstl/Unaligned.h"
#include "cstl/VectorFixArray.h"
#include "ovs/Log.h"

namespace anim::detail {
namespace {

/// The stack machine. Each step answers whether the program can go on.
class Resolver {
public:
    Resolver(std::span<Word const> words, Pose& output, std::span<std::byte> scratch)
        : _words(words),
          _output(output),
          _boneCount(static_cast<uint32_t>(output.bones.size())),
          _extraCount(static_cast<uint32_t>(output.extras.size())),
          _slotSize(Pose::byteSize(_boneCount, _extraCount)),
          _scratch(Pose::alignedPart(scratch)) {}

    void run() {
        while (!_words.empty() && _runNext()) {
        }
    }

private:
    /// A tree of the greatest depth needs less.
    static constexpr uint32_t maxDepth = 512;

    bool _runNext() {
        switch (cstl::loadUnaligned<Opcode>(_words.data())) {
        case Opcode::Empty:
            _take<EmptyOperation>();
            return _produce([](Pose& target) { target.clear(); });
        case Opcode::SampleLinear:
            return _sample(sampleClipLinear);
        case Opcode::SampleUniform:
            return _sample(sampleClipUniform);
        case Opcode::Blend:
            return _blend();
        case Opcode::Filter:
            return _filter();
        }
        return false;
    }

    bool _sample(void (*sampler)(SampleRequest const&, Pose&)) {
        auto const operation = _take<SampleOperation>();
        return _produce([&](Pose& target) { sampler(operation.request, target); });
    }

    bool _blend() {
        auto const operation = _take<BlendOperation>();
        if (_rootIndices.size() < 2) {
            return false;
        }
        // The later input was pushed last, so b comes off first. With three poses stacked, b is
        // slot 2 and a is slot 1, and a result that goes back on the stack takes slot 1 too:
        // blendPoses must cope with a target that shares its memory with a.
        Pose const b = _pop();
        Pose const a = _pop();
        return _produce([&](Pose& target) { blendPoses(operation.weight, operation.mode, target, a, b); },
                        a.rootIndex);
    }

    bool _filter() {
        auto const operation = _take<FilterOperation>();
        if (_rootIndices.empty()) {
            return false;
        }
        Pose const source = _pop();
        return _produce([&](Pose& target) { filterPose(operation.filter->mask, target, source); },
                        source.rootIndex);
    }

    /// A queue holds whole records only.
    template <class Operation>
    Operation _take() {
        auto const operation = cstl::loadUnaligned<Operation>(_words.data());
        // Sizes count fields of 4 bytes, but each field takes a whole word: a SampleOperation of
        // 28 moves on by 7 words.
        _words = _words.subspan(Operation::size / fieldSize);
        return operation;
    }

    /// Has `write` fill the output, after the last record, or else the next slot of the stack.
    bool _produce(auto write, int32_t rootIndex = Pose::noRoot) {
        // The record has already been taken, so no words left means that it was the last one.
        if (_words.empty()) {
            write(_output);
            return true;
        }
        // Each stacked pose has passed this check, so the subtraction can't wrap. With slots of
        // 256 bytes and 640 bytes of scratch, a third pose finds 640 - 512 = 128 and is refused.
        if (_rootIndices.full() || _scratch.size() - _rootIndices.size() * _slotSize < _slotSize) {
            OVS_LOG_ERROR("anim") << "Stack overflow while processing " << _slotSize
                                  << " bytes size result; stack size is " << _scratch.size();
            return false;
        }
        Pose target = _freeSlot(rootIndex);
        write(target);
        // Read after the write, which may have set another root index.
        return _rootIndices.push_back(target.rootIndex);
    }

    Pose _pop() {
        int32_t const rootIndex = _rootIndices.back();
        _rootIndices.pop_back();
        // The slot's contents stay in place until something is pushed over them, so the popped
        // pose is still readable.
        return _freeSlot(rootIndex);
    }

    Pose _freeSlot(int32_t rootIndex) const {
        Pose pose(_scratch.data() + _rootIndices.size() * _slotSize, _boneCount, _extraCount);
        pose.rootIndex = rootIndex;
        return pose;
    }

    std::span<Word const> _words;
    Pose& _output;
    uint32_t _boneCount;
    uint32_t _extraCount;
    size_t _slotSize;
    std::span<std::byte> _scratch;
    /// One for each pose on the stack.
    cstl::VectorFixArray<int32_t, maxDepth> _rootIndices;
};

} // namespace

void runOperations(std::span<Word const> words, Pose& output, std::span<std::byte> scratch) {
    Resolver(words, output, scratch).run();
}

} // namespace anim::detail

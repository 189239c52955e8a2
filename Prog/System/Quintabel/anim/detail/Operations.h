#pragma once

#include "anim/BlendMode.h"
#include "anim/SampleRequest.h"

namespace anim {
struct FilterData;
}

// The records of an `OperationQueue`. Each starts with its opcode and takes `size` bytes of the capacity.
namespace anim::detail {

/// A queue counts in fields, which lie in words that can hold a pointer.
using Word = uintptr_t;
inline constexpr uint32_t fieldSize = 4;

/// Zeroed words read as empty poses.
enum class Opcode : uint32_t { Empty, SampleLinear, SampleUniform, Blend, Filter };

struct EmptyOperation {
    static constexpr uint32_t size = 4;

    Opcode opcode;
};

struct SampleOperation {
    static constexpr uint32_t size = 28;

    Opcode opcode;
    SampleRequest request;
};

struct BlendOperation {
    static constexpr uint32_t size = 12;

    Opcode opcode;
    float weight;
    BlendMode mode;
};

struct FilterOperation {
    static constexpr uint32_t size = 8;

    Opcode opcode;
    FilterData const* filter;
};

/// Runs a queue's records; see `OperationQueue::resolve`.
void runOperations(std::span<Word const> words, Pose& output, std::span<std::byte> scratch);

} // namespace anim::detail

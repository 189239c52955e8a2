#pragma once

#include <cstddef>
#include <cstdint>

namespace swf {

/// Refers to the bytes in which one instance keeps the changing state of all its characters. They start as
/// zeros. The movie's file says where each character's state lies; that was checked when it was loaded.
class StateBlock {
public:
    /// Of the block, and so the most that a state can ask for.
    static constexpr size_t alignment = alignof(void*);

    explicit StateBlock(std::byte* bytes = nullptr) : _bytes(bytes) {}

    template <class State>
    State& at(uint32_t offset) const {
        static_assert(alignof(State) <= alignment);
        return *reinterpret_cast<State*>(_bytes + offset);
    }

private:
    std::byte* _bytes;
};

} // namespace swf

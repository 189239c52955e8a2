#pragma once

namespace thread {

/// Slots that hold one pointer for each thread, null at first. Nothing is cleaned up when a thread ends.
class LocalStorage {
public:
    static constexpr unsigned INVALID_SLOT_INDEX = 0xFFFFFFFF;

    /// INVALID_SLOT_INDEX when the system has no slot left.
    static unsigned allocSlot();
    static void freeSlot(unsigned slot);
    static void* getValue(unsigned slot);
    static void setValue(unsigned slot, void* value);
};

} // namespace thread

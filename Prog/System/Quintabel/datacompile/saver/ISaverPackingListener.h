#pragma once

#include "cstl/TypeId.h"

namespace datacompile {

/// Hears what a `Saver` writes.
class ISaverPackingListener {
public:
    virtual ~ISaverPackingListener() = default;

    /// Before the elements of an array.
    virtual void onArray() = 0;
    /// For every object, base and member: the live object, and where it starts in the output.
    virtual void onObject(void const* object, uint32_t outputPosition, rtti::TypeId typeId) = 0;
};

class DummyListener final : public ISaverPackingListener {
public:
    static DummyListener object;

    void onArray() override {}
    void onObject(void const*, uint32_t, rtti::TypeId) override {}
};

inline DummyListener DummyListener::object;

} // namespace datacompile

#pragma once

#include "gmd/Primitive.h"

namespace gmd {

class LiveList;

/// How long a primitive that was given to `Manager::put` stays. It goes when the primitive does.
class PrimitiveLive final : public DummyBase,
                            public cstl::ExclusiveBidirectionalList<PrimitiveLive>::Item,
                            public cstl::HandleTarget<PrimitiveLive> {
public:
    /// The primitive is drawn while the time from now stays within `seconds`, and in one frame more.
    PrimitiveLive* lifetime(float seconds);

private:
    friend LiveList;

    LiveList* _list = nullptr;
    Primitive* _primitive = nullptr;
    float _remaining = 0;
    bool _hasExpired = false;
};

/// Owns the primitives that have a lifetime.
///
/// Expiring and destroying are separate steps, because the first may happen on the render thread, while the
/// UI thread is using a primitive.
class LiveList {
public:
    explicit LiveList(mem::PoolPtr pool) : _pool(std::move(pool)) {}
    ~LiveList();

    /// Gives the primitive's entry, which is new unless it had one. Null when there is no room for it.
    PrimitiveLive* adopt(Primitive& primitive);

    /// Takes the primitives whose time had run out before off the screen, and shortens the others' lives.
    void age(float seconds, DrawList& screen);
    void destroyExpired();

    /// For a primitive that is being destroyed.
    static void destroyEntry(PrimitiveLive& entry);

private:
    using Entries = cstl::ExclusiveBidirectionalList<PrimitiveLive>;

    mem::PoolPtr _pool;
    Entries _entries;
    bool _hasExpiredEntries = false;
};

} // namespace gmd

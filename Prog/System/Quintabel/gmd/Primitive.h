#pragma once

#include "cstl/WeakHandle.h"
#include "gmd/Dummy.h"

namespace cam {
class Camera;
}

namespace gmd {

class DrawList;
class PrimitiveLive;

/// A shape that the manager can draw over the frame. It is made by its class's `create`, and belongs to its
/// maker until `safeDestroy` or `Manager::put`. Make, change and destroy it on the UI thread.
class alignas(16) Primitive : public DummyBase, public cstl::ExclusiveBidirectionalList<Primitive>::Item {
public:
    Primitive(Primitive const&) = delete;
    Primitive& operator=(Primitive const&) = delete;
    virtual ~Primitive();

    /// Called with the `DrawLock` held, by the thread that draws. The camera is never null.
    virtual void draw(cam::Camera* camera) = 0;

protected:
    Primitive();

    /// The manager's pool; empty while the manager is stopped.
    static mem::PoolPtr const& currentPool();
    /// The pool that this primitive lies in.
    mem::PoolPtr const& pool() const { return _pool; }

private:
    friend DrawList;
    friend class LiveList;
    friend void safeDestroy(Primitive* primitive);

    /// Held, so that a primitive may outlive the manager.
    mem::PoolPtr _pool;
    DrawList* _owner = nullptr;
    PrimitiveLive* _live = nullptr;
};

template <class T>
class PrimitiveBase : public Primitive, public cstl::HandleTarget<T> {
public:
    /// Gives the type's dummy when the pool is full, and null while the manager is stopped.
    template <class... Arguments>
    [[nodiscard]] static T* create(Arguments&&... arguments) {
        T* const primitive = mem::create<T>(currentPool(), std::forward<Arguments>(arguments)...);
        return primitive ? primitive : DummyHolder<T>::get();
    }
};

/// Takes the primitive off the screen and destroys it, with its live entry if it has one. Ignores null and
/// dummies.
void safeDestroy(Primitive* primitive);

inline void destroyPrimitive(Primitive* primitive) {
    safeDestroy(primitive);
}

} // namespace gmd

#pragma once

#include <atomic>
#include <cstddef>

namespace cstl {

/// Kills every `WeakHandle` whose lifetime hangs on an address inside the block: handles of the object
/// itself, of its bases and members, or of anything in an array or a whole data image. Native owners call it
/// when they destroy something that scripts may hold. Any thread; it takes no lock when nothing near the
/// block is watched.
void notifyDestroyed(void const* block, size_t size);

template <class T>
void notifyDestroyed(T const* object) {
    notifyDestroyed(object, sizeof(T));
}

/// A pointer that turns null when its object is reported to `notifyDestroyed`. Script handles are made of it.
///
/// The handle links itself into a process-wide table keyed by address, so the object needs no field and
/// nothing is allocated. It must not move in memory. One thread uses a handle; objects may die on any.
class WeakHandle {
public:
    constexpr WeakHandle() = default;
    explicit WeakHandle(void* object) { watch(object); }
    WeakHandle(WeakHandle const&) = delete;
    WeakHandle& operator=(WeakHandle const&) = delete;
    ~WeakHandle() { reset(); }

    /// Designates `object` until it is destroyed. Null gives a dead handle.
    void watch(void* object) { watch(object, object); }

    /// Designates `object` until `owner` is destroyed, for parts that live outside their owner's own bytes.
    void watch(void* object, void const* owner);

    /// Kills this handle alone.
    void reset();

    /// The object, or null when the handle is dead.
    void* get() const { return _object.load(std::memory_order_acquire); }

    /// The address that the handle's life hangs on. Meaningless once it is dead.
    void const* owner() const { return _owner; }

private:
    friend class WeakHandleTable;

    std::atomic<void*> _object = nullptr;
    void const* _owner = nullptr;
    WeakHandle* _next = nullptr;
    WeakHandle* _previous = nullptr;
};

/// A typed, copyable `WeakHandle`, for native code that refers to something it does not own.
template <class T>
class WeakPtr {
public:
    constexpr WeakPtr() = default;
    WeakPtr(T* object) { *this = object; }
    WeakPtr(WeakPtr const& other) : WeakPtr(other.get()) {}

    WeakPtr& operator=(WeakPtr const& other) { return *this = other.get(); }

    WeakPtr& operator=(T* object) {
        _handle.watch(const_cast<void*>(static_cast<void const*>(object)));
        return *this;
    }

    T* get() const { return static_cast<T*>(_handle.get()); }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    WeakHandle _handle;
};

/// Empty base that reports the destruction of a `T`, whoever destroys it: `class Point :
/// HandleTarget<Point>`. Inherit it publicly. Objects in data images don't need it, because the unloader
/// reports the whole image.
template <class T>
class HandleTarget {
protected:
    HandleTarget() = default;
    HandleTarget(HandleTarget const&) = default;
    HandleTarget& operator=(HandleTarget const&) = default;

    // Only the address is taken, so it does no harm that the derived part is gone already.
    __attribute__((no_sanitize("vptr"))) ~HandleTarget() { notifyDestroyed(static_cast<T const*>(this)); }
};

} // namespace cstl

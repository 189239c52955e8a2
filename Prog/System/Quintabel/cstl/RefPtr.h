#pragma once

#include "cstl/RefObject.h"
#include "cstl/TypeId.h"
#include "mem/New.h"

#include <concepts>
#include <cstddef>
#include <utility>

namespace cstl {

/// Holds one reference to a RefObject, or to anything else with addRef() and release(); may be null.
/// The count is thread-safe, a single handle is not.
template <class T>
class RefPtr {
public:
    DECLARE_TYPE_ID(RefPtr, rtti::containerId("cstl::RefPtr"));

    constexpr RefPtr() : _object(nullptr) {}
    constexpr RefPtr(std::nullptr_t) : _object(nullptr) {}

    RefPtr(T* object) : _object(object) {
        if (_object) {
            _object->addRef();
        }
    }

    /// Builds the handle over its slot in a data image, taking no reference.
    template <ImageInput Input>
    explicit RefPtr(Input& in) {
        in.relocate(_object);
        in.record(this);
    }

    /// Image hook: see `datacompile::Input::checkLater`.
    bool isValidIn(auto const& directory) const { return !_object || directory.holds(_object); }

    RefPtr(RefPtr const& other) : RefPtr(other._object) {}
    RefPtr(RefPtr&& other) noexcept : _object(other.detach()) {}

    template <class U>
    requires std::convertible_to<U*, T*> RefPtr(RefPtr<U> const& other) : RefPtr(other.get()) {}

    template <class U>
    requires std::convertible_to<U*, T*> RefPtr(RefPtr<U>&& other)
    noexcept : _object(other.detach()) {}

    ~RefPtr() { reset(); }

    /// The new object gains its reference before the old one loses its own, so the old may own the new.
    RefPtr& operator=(RefPtr other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }

    void reset() {
        if (T* const object = detach()) {
            object->release();
        }
    }

    /// Empties the handle and passes its reference to the caller.
    [[nodiscard]] T* detach() { return std::exchange(_object, nullptr); }

    /// Takes over a reference that the caller holds.
    static RefPtr adopt(T* object) {
        RefPtr handle;
        handle._object = object;
        return handle;
    }

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    explicit operator bool() const { return _object != nullptr; }

    template <class U>
    bool operator==(RefPtr<U> const& other) const {
        return _object == other.get();
    }
    bool operator==(T const* object) const { return _object == object; }

private:
    friend builder::Image;

    T* _object;
};

/// A new object in the default pool; null when that is exhausted.
template <class T, class... Args>
[[nodiscard]] RefPtr<T> makeRef(Args&&... args) {
    return RefPtr<T>(mem::create<T>(mem::defaultPool(), std::forward<Args>(args)...));
}

} // namespace cstl

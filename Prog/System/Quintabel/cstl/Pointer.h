#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

namespace cstl {

/// A plain pointer that is an image type of its own, so that it can be an array element or a list value in an
/// image.
template <class T>
class Pointer {
public:
    DECLARE_TYPE_ID(Pointer, rtti::containerId("cstl::Pointer"));

    constexpr Pointer(T* target = nullptr) : _target(target) {}

    template <ImageInput Input>
    explicit Pointer(Input& in) {
        in.relocate(_target);
        in.record(this);
    }

    /// Image hook: see `datacompile::Input::checkLater`.
    bool isValidIn(auto const& directory) const { return !_target || directory.holds(_target); }

    T* get() const { return _target; }
    T* operator->() const { return _target; }
    operator T*() const { return _target; }

private:
    friend builder::Image;

    T* _target;
};

IMAGE_LAYOUT(Pointer<char>, 4);

} // namespace cstl

#pragma once

#include "cstl/WeakHandle.h"
#include "math/Vector.h"

namespace swf {
class Charaster;
class FlashInstance;
} // namespace swf

namespace ui {

/// A character of a movie that a touch has met. It stops being one when either of the two is destroyed.
struct MovieHit {
    /// What was last drawn at a pixel.
    static MovieHit at(math::Vector2 const& pixel);

    explicit operator bool() const { return instance && character; }
    /// Whether it is in that instance and has `namePart` anywhere in its name. Nulls match nothing.
    bool matches(swf::FlashInstance const* wanted, char const* namePart) const;

    cstl::WeakPtr<swf::FlashInstance> instance;
    cstl::WeakPtr<swf::Charaster> character;
};

} // namespace ui

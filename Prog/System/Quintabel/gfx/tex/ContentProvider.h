#pragma once

#include "cstl/RefObject.h"
#include "gfx/Color.h"

#include <span>

namespace gfx::tex {

/// Where a run-time texture gets its texels, when it is made and again after each stay in the background.
class ContentProvider : public cstl::RefObject {
public:
    /// Writes all the texels, top row first.
    virtual void fill(std::span<Argb> texels) const = 0;
};

} // namespace gfx::tex

#pragma once

#include "cstl/WeakHandle.h"

namespace font3 {

class BaseFont;

/// A font of the library that is given back at the end. It may outlive the library, which takes its fonts
/// with it.
class OwnedFont {
public:
    OwnedFont() = default;
    OwnedFont(OwnedFont const&) = delete;
    OwnedFont& operator=(OwnedFont const&) = delete;
    ~OwnedFont() { reset(nullptr); }

    /// Gives the present font back, and takes over `font`.
    void reset(BaseFont* font);

    BaseFont* get() const;

private:
    cstl::WeakPtr<BaseFont> _font;
};

} // namespace font3

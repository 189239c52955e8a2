#pragma once

#include "gfx/Color.h"

namespace avatar {

/// A source of pictures of one size, which may be slow. Its users share it, because a picture on its way to
/// the main thread can outlive the one that asked for it. Any thread.
class FixedSizeImageProvider {
public:
    FixedSizeImageProvider(uint32_t width, uint32_t height) : width(width), height(height) {}
    virtual ~FixedSizeImageProvider() = default;

    /// The pixels, row after row, for the caller to change and to hand back once. Null when there is no such
    /// picture.
    virtual gfx::Argb* getImage(char const* name) = 0;
    virtual void releaseImage(gfx::Argb* pixels) = 0;

    uint32_t const width;
    uint32_t const height;
};

} // namespace avatar

#pragma once

#include "part/AnimDirectionalParticleFrame.h"
#include "tools/builder/gfx/Texels.h"

#include <functional>
#include <string>

namespace builder {

/// Packs the pictures of particles into one texture. The empty margins of each frame are trimmed.
class AtlasBuilder {
public:
    /// The colour at a texel's centre, with `x` and `y` running from -1 to 1 across the frame. The builder
    /// multiplies it by its alpha, as the particle renderer expects.
    using Painter = std::function<gfx::Color(float x, float y)>;

    struct Picture {
        std::string name;
        std::vector<part::AnimDirectionalParticleFrame> frames;
    };

    AtlasBuilder(uint16_t width, uint16_t height);

    /// Appends a frame of `side` texels square to the picture of this name, which is made if need be.
    void addFrame(std::string const& name, int side, Painter const& paint);

    std::vector<Picture> const& pictures() const { return _pictures; }
    Texels texels() const;
    /// The text of the ".info" file.
    std::string description() const;

private:
    /// Finds room for the frame, row by row, and sets its corner.
    void _place(part::AnimDirectionalParticleFrame& frame);

    uint16_t _width;
    uint16_t _height;
    std::vector<gfx::Argb> _pixels;
    std::vector<Picture> _pictures;
    int _shelfTop = 0;
    int _shelfHeight = 0;
    int _shelfUsed = 0;
};

} // namespace builder

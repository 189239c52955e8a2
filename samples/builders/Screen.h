#pragma once

#include "tools/builder/swf/MovieBuilder.h"

namespace samples {

/// A movie that fills the screen, with the things that all the sample's screens are made of.
class Screen : public builder::MovieBuilder {
public:
    static constexpr float width = 1280;
    static constexpr float height = 720;
    static constexpr float middle = width / 2;
    static constexpr builder::Box whole = {0, 0, width, height};

    static constexpr gfx::Argb gold = 0xFFFFD873;
    static constexpr gfx::Argb lilac = 0xFFD6CCFF;
    static constexpr gfx::Argb night = 0xFF0A0920;

    explicit Screen(std::string name, uint32_t frameCount = 1)
        : MovieBuilder(std::move(name), width, height, frameCount) {}

    /// One centred line. Scripts find it under `key`, whose translation it shows at first.
    swf::Text& line(std::string const& key, gfx::Argb color = gfx::opaqueWhite, char const* font = "Body");

    /// A large golden line on a dark cloud.
    void addHeading(std::string const& key, float x, float y);

    /// A clip named `key`, with the frames "up" and "down". Its plaque and its caption bear that name too, so
    /// a touch finds it on either.
    void addButton(std::string const& key, float x, float y);

    /// A ring of runes that turns once in its timeline.
    builder::Clip& runeWheel(float size, gfx::Argb color, uint32_t frameCount);
};

} // namespace samples

#pragma once

#include "tests/support/log/LogCapture.h"
#include "tests/support/movies/MovieStage.h"

#include <gmock/gmock.h>

/// A stage of 200 by 100 pixels, with the block font loaded.
class StageTest : public testing::Test, protected support::MovieStage {
protected:
    static constexpr int width = 200;
    static constexpr int height = 100;

    static constexpr gfx::Argb black = 0xFF000000;
    static constexpr gfx::Argb white = 0xFFFFFFFF;
    static constexpr gfx::Argb red = 0xFFFF0000;
    static constexpr gfx::Argb green = 0xFF00FF00;
    static constexpr gfx::Argb blue = 0xFF0000FF;

    StageTest() : MovieStage(width, height) { load(support::blockFont()); }

    static support::Rgb rgb(gfx::Argb color) {
        return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
                static_cast<uint8_t>(color)};
    }
    static testing::Matcher<support::Rgb> is(gfx::Argb color) { return support::isNear(rgb(color)); }

    /// Left, top, right and bottom of the pixels of a colour; all 0 when there are none.
    using Edges = std::array<int, 4>;
    static Edges edgesOf(gfx::Argb color, support::Picture const& picture) {
        Edges edges = {picture.width(), picture.height(), 0, 0};
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                if (picture.at(x, y).distanceTo(rgb(color)) <= support::colorTolerance) {
                    edges = {std::min(edges[0], x), std::min(edges[1], y), std::max(edges[2], x + 1), y + 1};
                }
            }
        }
        return edges[2] == 0 ? Edges{} : edges;
    }

    static utils::Utf16 const* wide(char16_t const* text) {
        return reinterpret_cast<utils::Utf16 const*>(text);
    }

    /// The name of the character at the centre of a pixel, nudged off the diagonals of squares; or "".
    static std::string pick(int x, int y) {
        swf::Charaster const* const character =
            swf::FlashManager::pick(static_cast<float>(x) + 0.501f, static_cast<float>(y) + 0.5f);
        return character ? character->name : "";
    }

    support::LogCapture log;
};

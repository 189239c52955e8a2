#pragma once

#include "datamng/DataMng.h"
#include "gfx/tex/CommonTexture.h"
#include "rend/FastHUDRenderer.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

using support::isNear;
using support::Picture;
using support::Rgb;

inline constexpr gfx::Argb red = 0xFFFF0000;
inline constexpr gfx::Argb green = 0xFF00FF00;
inline constexpr gfx::Argb blue = 0xFF0000FF;
inline constexpr gfx::Argb yellow = 0xFFFFFF00;
inline constexpr gfx::Argb white = gfx::opaqueWhite;
inline constexpr gfx::Argb black = gfx::opaqueBlack;

/// Two by two texels, so that any mirroring or exchange of channels shows.
inline std::vector<gfx::Argb> const fourColors = {red, green, blue, yellow};

inline Rgb rgb(gfx::Argb color) {
    return {int(color >> 16 & 0xFF), int(color >> 8 & 0xFF), int(color & 0xFF)};
}

inline testing::Matcher<Rgb> is(gfx::Argb color) {
    return isNear(rgb(color), 2);
}

/// The data manager remembers every name that it has met, so a search for leaks runs it anew for each
/// attempt.
struct DataManagerSession {
    DataManagerSession() { datamng::init("", 20, 4096); }
    ~DataManagerSession() { datamng::term(); }
};

/// A screen of 64 by 64 pixels with the HUD renderer running.
class DrawingFixture : public testing::Test {
protected:
    static constexpr int side = 64;
    static constexpr Picture::Area wholeScreen = {0, 0, side, side};

    void drawQuad(Picture::Area area, gfx::Argb color, gfx::tex::Texture* texture = nullptr,
                  float depth = 0) {
        float const left = area.x, top = area.y, right = area.x + area.width, bottom = area.y + area.height;
        rend::FastHUDRenderer::Vertex const corners[] = {
            {left, top, 0, 0}, {right, top, 1, 0}, {right, bottom, 1, 1}, {left, bottom, 0, 1}};
        hud->drawScreenTriangles(corners, 4, color, texture, depth);
    }

    /// A new frame that is all the texture.
    Picture show(gfx::tex::Texture* texture) {
        screen.nextFrame();
        drawQuad(wholeScreen, white, texture);
        return screen.capture();
    }

    /// Just inside the area's corners, row by row.
    static std::vector<Rgb> corners(Picture const& picture, Picture::Area area = wholeScreen) {
        int const right = area.x + area.width - 2, bottom = area.y + area.height - 2;
        return {picture.at(area.x + 1, area.y + 1), picture.at(right, area.y + 1),
                picture.at(area.x + 1, bottom), picture.at(right, bottom)};
    }

    static auto areTheFourColors() { return testing::ElementsAre(is(red), is(green), is(blue), is(yellow)); }

    gfx::tex::CommonTexture& textures() const { return *gfx::tex::CommonTexture::instance(); }
    gfx::tex::Texture* makeFourColors() {
        return textures().createTextureFromData(2, 2, fourColors.data(), "four");
    }

    support::GlScreen screen{side, side};
    crt::ComponentUse<rend::FastHUDRenderer> hud;
};

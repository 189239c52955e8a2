#pragma once

#include "font3/DatamngFontProvider.h"
#include "swf/FlashInstance.h"
#include "swf/FlashManager.h"
#include "swf/prick/Pricker.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/gl/GlScreen.h"
#include "tools/builder/font/FontBuilder.h"
#include "tools/builder/swf/MovieBuilder.h"

namespace support {

/// A TrueType file that scripts/setup installs. It has Latin and Cyrillic letters.
inline constexpr char const* trueTypeFontPath = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

/// The bitmap font "Blocks", whose letters are solid boxes that are easy to find in a picture: 'a' is 10
/// pixels wide, 'b' 20 and 'c' 30, and all reach from 20 pixels above the baseline to 5 below it. A space is
/// 10 wide and draws nothing, and lines are 25 apart.
builder::FontBuilder blockFont();

/// The movie player with its hit tester and bitmap fonts, over a data folder and a screen that nobody sees.
///
///     support::MovieStage stage(200, 100);
///     builder::MovieBuilder movie("menu", 200, 100);
///     ...
///     auto const menu = stage.show(movie);
///     EXPECT_THAT(stage.draw().at(10, 20), support::isNear({255, 0, 0}));
class MovieStage {
public:
    MovieStage(int width, int height);

    /// Writes the movie's file, and shows it.
    std::unique_ptr<swf::FlashRef> show(builder::MovieBuilder& movie) const;
    /// Writes the font's files, and loads them.
    void load(builder::FontBuilder const& font) const;
    /// Draws the movies on a fresh, black screen.
    Picture draw() const;

    GlScreen screen;
    DataFolder data;
    crt::ComponentUse<rend::FastHUDRenderer> hud;
    crt::ComponentUse<swf::prick::Pricker> hitTester;
    crt::ComponentUse<font3::FontLibrary> fonts;
    crt::ComponentUse<font3::DatamngFontProvider> bitmapFonts;
    cstl::ScopedSingleton<swf::FlashManager> movies;
};

} // namespace support

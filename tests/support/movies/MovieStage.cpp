/*
 * Puts movies and fonts into a temporary data folder, has the player load them from there, and
 * turns a rendered frame into a picture for the test to examine.
 */
#include "tests/support/movies/MovieStage.h"

namespace support {

builder::FontBuilder blockFont() {
    builder::FontBuilder font("Blocks");
    font.lineSpace = 5;
    font.add({' ', 10, 0, 0}).add({'a', 10, 25, 20}).add({'b', 20, 25, 20}).add({'c', 30, 25, 20});
    return font;
}

MovieStage::MovieStage(int width, int height) : screen(width, height) {
    // The screen is the first member, so it exists before the other components and outlives them.
    fonts->setViewport(screen.device().getViewport());
}

std::unique_ptr<swf::FlashRef> MovieStage::show(builder::MovieBuilder& movie) const {
    // The file must be there before the reference asks for the movie by name.
    movie.writeTo(data.path());
    return std::make_unique<swf::FlashRef>(movie.finish().name);
}

void MovieStage::load(builder::FontBuilder const& font) const {
    font.writeTo(data.path());
    if (!bitmapFonts->loadFontDataFromFile(font.name().c_str())) {
        builder::fail("cannot load the font " + font.name());
    }
}

Picture MovieStage::draw() const {
    screen.nextFrame();
    movies->render(0, UINT32_MAX, true);
    return screen.capture();
}

} // namespace support

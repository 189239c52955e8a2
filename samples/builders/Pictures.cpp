// A texture for each drawing in sources/pictures, and the two fonts.

#include "samples/builders/Builder.h"
#include "tools/builder/font/FontBuilder.h"
#include "tools/builder/gfx/TextureBuilder.h"

namespace samples {
namespace {

constexpr char const* typeface = "/usr/share/fonts/truetype/dejavu/DejaVuSerif-Bold.ttf";

void buildTextures(Folders const& folders) {
    for (auto const& drawing : std::filesystem::directory_iterator(folders.sources / "pictures")) {
        // The stem ties the files together: a drawing "halo" becomes the texture "halo", with its
        // pixels from "halo.png" in the rendered folder. That PNG has to exist before this runs.
        std::string const name = drawing.path().stem();
        builder::TextureBuilder(name, builder::Texels::fromPng(folders.rendered / (name + ".png")))
            .writeTo(folders.data);
    }
}

void buildFont(Folders const& folders, std::string name, int size,
               std::vector<builder::FontBuilder::CodeRange> const& characters) {
    builder::FontBuilder font(std::move(name));
    font.nativeResolution = {1280, 720};
    font.addTrueType(typeface, size, characters).writeTo(folders.data);
}

void buildFonts(Folders const& folders) {
    // A range includes both its ends, so {' ', ' '} is the space alone. "Heading" has letters and
    // spaces only: a digit, an umlaut or a punctuation mark in a heading needs another range here.
    buildFont(folders, "Heading", 88, {{' ', ' '}, {'A', 'Z'}, {'a', 'z'}});
    buildFont(folders, "Body", 34, {{' ', '~'}, {U'Ä', U'ü'}, {U'…', U'…'}});
}

Builder const textures(buildTextures);
Builder const fonts(buildFonts);

} // namespace
} // namespace samples

/*
 * Textures are written by a builder into a data folder, or made at run time, then loaded, drawn
 * and compared by their pixels. A file texture consists of a record, a.tex, and a separate texel
 * file, a.tex_data, so tests can spoil or replace either one. Several tests send the screen to the
 * background and back, which shows where each kind of texture gets its texels from when it is
 * rebuilt. The rest cover who keeps a texture alive and which texture pack a path leads to.
 */
#include "gfx/tex/ios/Texture.h"
#include "datamng/LoadFile.h"
#include "fs/FileStreamMem.h"
#include "gfx/ShaderManager.h"
#include "gfx/tex/TextureItem.h"
#include "gfx/tex/ext/android/TexturePackInfo.h"
#include "tests/gfx/DrawingFixture.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/data/DataFolder.h"
#include "tools/builder/Image.h"
#include "tools/builder/archive/GameArchive.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <cairo.h>

using namespace gfx::tex;
using namespace std::string_view_literals;
using builder::Texels;
using builder::TextureBuilder;
using ext::android::TexturePackInfo;

namespace {

// Takes a view with a length because the texel files contain zero bytes, at which a plain C string
// would end.
builder::Bytes bytesOf(std::string_view text) {
    auto const bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

class Textures : public DrawingFixture {
protected:
    // The returned pointer keeps the texture loaded, so a caller that passes on only get() must do
    // so within the same expression.
    datamng::ExtPtr<Texture> writeAndLoad(Texels texels) {
        TextureBuilder("a", std::move(texels)).writeTo(data.path());
        return datamng::loadFile<Texture>("Textures/a.tex");
    }

    // The middle of the archive's name is what mountPacks later reports: "textures.etc.ga" is the
    // pack "etc".
    void writePack(std::string const& pack, gfx::Argb color) {
        TextureBuilder const texture("a", Texels::filled(1, 1, color));
        builder::GameArchive archive;
        archive.add("a.tex", texture.recordFile());
        archive.add("a.tex_data", texture.texelFile());
        data.write("textures." + pack + ".ga", archive.build());
    }

    support::DataFolder data;
};

TEST_F(Textures, LoadInEachUncompressedFormatAndFromPng) {
    // Rgb565 is the case that depends on the padding: its rows take 3 * 2 = 6 bytes, where GL's
    // default alignment would step by 8. Rgba8 rows take 12 either way. The white middle column
    // would reach a corner if rows slipped.
    for (PixelFormat format : {PixelFormat::Rgba8, PixelFormat::Rgb565}) {
        // An odd width, whose rows GL would pad unless told not to.
        auto const texture =
            writeAndLoad(Texels::fromArgb(3, 2, {red, white, green, blue, white, yellow}, format));
        EXPECT_EQ(texture->getWidth(), 3);
        EXPECT_STREQ(texture->getName(), "a");
        EXPECT_THAT(corners(show(texture.get())), areTheFourColors());
    }

    // Cairo's colours are premultiplied, and a PNG file's are not.
    uint32_t pixels[] = {red, green, blue, 0x80808000};
    // The surface draws on the array itself without copying it, with 8 bytes for each row of two
    // pixels.
    cairo_surface_t* const surface =
        cairo_image_surface_create_for_data(reinterpret_cast<uint8_t*>(pixels), CAIRO_FORMAT_ARGB32, 2, 2, 8);
    cairo_surface_write_to_png(surface, data.path("a.png").c_str());
    cairo_surface_destroy(surface);
    // The last pixel is yellow at half alpha: 0xFFFF00 in the PNG file, and 0x808000 again once it
    // is on the screen.
    EXPECT_THAT(corners(show(writeAndLoad(Texels::fromPng(data.path("a.png"))).get())),
                testing::ElementsAre(is(red), is(green), is(blue), is(0x808000)));
}

TEST_F(Textures, TakeTexelFilesAndCompressedBlocksWrittenByHand) {
    support::LogCapture log;
    std::tuple<PixelFormat, std::string_view, gfx::Argb> const cases[] = {
        {PixelFormat::Rgba8, "TEXD\1\0\1\0\0\0\0\0\x10\x20\x30\xFF"sv, 0x102030},
        {PixelFormat::Rgb565, "TEXD\1\0\1\0\1\0\0\0\x1F\xF8"sv, 0xFF00FF},
        {PixelFormat::Etc1, "TEXD\1\0\1\0\2\0\0\0\x88\x44\x00\0\0\0\0\0"sv, 0x8A4602},
        {PixelFormat::Dxt5, "TEXD\1\0\1\0\3\0\0\0\x80\0\0\0\0\0\0\0\xE0\x07\0\0\0\0\0\0"sv, 0x008000},
    };
    for (auto const& [format, file, color] : cases) {
        // Writes a matching record first, with a blank texel block of the right size: the file
        // less its 12-byte header, so 16 - 12 = 4 bytes for Rgba8. The texel file is then replaced
        // by the handwritten one.
        TextureBuilder("a", {1, 1, format, builder::Bytes(file.size() - 12)}).writeTo(data.path());
        data.write("Textures/a.tex_data", bytesOf(file));
        EXPECT_THAT(show(datamng::loadFile<Texture>("Textures/a.tex").get()).at(5, 5), is(color))
            << log.text();
    }
}

TEST_F(Textures, MissingOrDamagedTexelsAreLoggedAndDrawUntextured) {
    support::LogCapture log;
    TextureBuilder const texture("a", Texels::filled(2, 2, red));
    builder::Bytes cut = texture.texelFile();
    cut.pop_back();
    // The order matters. Empty bytes mean that no texel file is written, which works only before a
    // later case has created it. The last file holds four texels like the 2 by 2 record, so its
    // amount of data is right and only its shape, 4 by 1, is wrong.
    std::pair<builder::Bytes, char const*> const cases[] = {
        {{}, "cannot read texture data: Textures/a.tex_data"},
        {cut, "damaged texture data"},
        {TextureBuilder("a", Texels::filled(4, 1, red)).texelFile(), "damaged texture data"},
    };
    data.write("Textures/a.tex", texture.recordFile());
    for (auto const& [texelFile, message] : cases) {
        // Two cases expect the same message, so an older one must not be left to satisfy the
        // check.
        log.clear();
        if (!texelFile.empty()) {
            data.write("Textures/a.tex_data", texelFile);
        }
        auto const loaded = datamng::loadFile<Texture>("Textures/a.tex");
        ASSERT_TRUE(loaded.get());
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << log.text();
        EXPECT_THAT(corners(show(loaded.get())), testing::Each(is(white)));
    }
}

TEST_F(Textures, DamagedRecordsAreRefusedOrHarmless) {
    TextureBuilder const texture("a", Texels::filled(2, 2, red));
    texture.writeTo(data.path());
    // Ends the fixture's data manager, because each damaged copy is loaded in a session of its
    // own.
    datamng::term();
    support::expectSurvivesDamage(texture.recordFile(),
                                  [&](auto& bytes) {
                                      DataManagerSession const session;
                                      data.write("Textures/a.tex", bytes);
                                      auto const loaded = datamng::loadFile<Texture>("Textures/a.tex");
                                      drawQuad({0, 0, 1, 1}, white, loaded.get());
                                      // Flushing here draws the quad while the texture and its
                                      // session still exist.
                                      hud->flush();
                                      return !loaded.isNull();
                                  },
                                  {.maxTruncations = 50, .mutations = 300});
}

TEST_F(Textures, AnItemOfAChunkFileCarriesItsOwnTexels) {
    support::LogCapture log;
    builder::Image image;
    TextureBuilder("item", Texels::fromArgb(2, 2, fourColors)).addTo(image);
    builder::Bytes file;
    image.appendInPlace(file);
    support::AlignedImage const memory(file);
    fs::FILE_STREAM_MEM_CONST reader(memory.data(), memory.size());

    // A refused version must leave the memory and the reader usable, since the next load takes the
    // same two.
    EXPECT_EQ(TextureItem::load(0x10012, memory.bytes(), reader), nullptr);
    EXPECT_TRUE(log.contains("Version mismatch: "));
    cstl::WeakPtr<Texture> const texture = TextureItem::load(0x10013, memory.bytes(), reader);
    // No texel file exists in this test, so the rebuilt texture can only get its texels from the
    // item.
    screen.goToBackgroundAndBack();
    EXPECT_THAT(corners(show(texture.get())), areTheFourColors());

    reader.Seek(0, fs::FS_SEEK_SET);
    TextureItem::destroy(memory.bytes(), reader);
    EXPECT_FALSE(texture);
}

TEST_F(Textures, RegionUpdatesLastUntilTheBackground) {
    Texture* const texture = textures().createFilledTexture(side, side, 0xFF404040, "cache");
    std::vector<gfx::Argb> texels = {red, green, blue, yellow, red, red};
    EXPECT_FALSE(ios::Texture::updateRegion(texture, side - 1, 0, 2, 3, texels.data()));
    // The bottom edge, UINT32_MAX + 3, wraps round to 2 in 32 bits, so a check that merely adds
    // would accept it.
    EXPECT_FALSE(ios::Texture::updateRegion(texture, 0, UINT32_MAX, 2, 3, texels.data()));
    ASSERT_TRUE(ios::Texture::updateRegion(texture, 10, 20, 2, 3, texels.data()));
    // The update swaps red and blue in the caller's own buffer, so the same vector cannot simply
    // be passed again.
    EXPECT_EQ(texels[0], blue);

    Picture const picture = show(texture);
    EXPECT_THAT(corners(picture, {9, 19, 4, 4}), areTheFourColors());
    EXPECT_EQ(picture.count({64, 64, 64}, wholeScreen), side * side - 6);
    screen.goToBackgroundAndBack();
    // The background rebuilds the plain fill, and the six updated texels are lost.
    EXPECT_EQ(show(texture).count({64, 64, 64}, wholeScreen), side * side);
}

TEST_F(Textures, RunTimeOnesAreRebuiltFromTheirBlockAndHaveASizeThatGlTakes) {
    gfx::Argb texel = red;
    Texture* const texture = textures().createTextureFromData(1, 1, &texel, "icon");
    // The texture refers to the caller's block instead of copying it: the change shows only after
    // a rebuild, and the block must live as long as the texture.
    texel = green;
    EXPECT_THAT(show(texture).at(5, 5), is(red));
    screen.goToBackgroundAndBack();
    EXPECT_THAT(show(texture).at(5, 5), is(green));

    EXPECT_EQ(textures().createFilledTexture(0, 1, red, "empty"), nullptr);
    EXPECT_EQ(textures().createFilledTexture(1, 65537, red, "huge"), nullptr);
    // The built-in black texture is shared, so a request to destroy it has to leave it usable.
    textures().destroyTexture(textures().getBlackTexture());
    EXPECT_THAT(show(textures().getBlackTexture()).at(5, 5), is(black));
}

TEST_F(Textures, AMaterialKeepsAFileLoadedAndNoticesADestroyedTexture) {
    auto const material = gfx::ShaderManager::createMaterial("DynObjTex");
    material->setTextureRef(0, writeAndLoad(Texels::filled(1, 1, red)));
    // The loading pointer is already gone here, so the material's reference alone keeps the file's
    // texture alive.
    cstl::WeakPtr<Texture> const loaded = material->getTextures()[0].get();
    EXPECT_THAT(show(loaded.get()).at(5, 5), is(red));

    datamng::ExtPtr<Texture> direct;
    direct.setPointer(makeFourColors());
    material->setTextureRef(0, direct);
    EXPECT_FALSE(loaded);
    EXPECT_EQ(material->getTextures()[0].get(), direct.get());
    // Destroying the texture directly ignores the references to it; the material's slot then reads
    // as null.
    textures().destroyTexture(direct.get());
    EXPECT_EQ(material->getTextures()[0].get(), nullptr);
}

TEST_F(Textures, ComeFromThePreferredPackOrElseFromTheFolder) {
    support::LogCapture log;
    // The texture is released when the expression ends, so the next call reads the path afresh
    // under the packs mounted by then.
    auto const colorOf = [&](char const* path) {
        return show(datamng::loadFile<Texture>(path).get()).at(5, 5);
    };
    TextureBuilder("a", Texels::filled(1, 1, red)).writeTo(data.path());
    // This one is in no pack, which makes it the probe for falling back to the folder.
    TextureBuilder("loose", Texels::filled(1, 1, yellow)).writeTo(data.path());

    EXPECT_EQ(TexturePackInfo::mountPacks(), nullptr);
    EXPECT_TRUE(log.contains("Texture pack is not selected, default reading from: /Textures"));
    EXPECT_THAT(colorOf("/textures/a.tex"), is(red));
    TexturePackInfo::unmountPacks();

    writePack("rgba", green);
    writePack("etc", blue);
    // Both packs are found, but "etc" wins although "rgba" was written first.
    EXPECT_STREQ(TexturePackInfo::mountPacks(), "etc");
    EXPECT_EQ(log.count("Archive pack found: "), 2u);
    EXPECT_TRUE(log.contains("Used texture pack: /textures => /Textures/etc"));
    EXPECT_THAT(colorOf("/textures/a.tex"), is(blue));
    EXPECT_THAT(colorOf("Textures/a.tex"), is(blue));
    EXPECT_THAT(colorOf("Textures/loose.tex"), is(yellow));

    TexturePackInfo::unmountPacks();
    EXPECT_THAT(colorOf("Textures/a.tex"), is(red));
}

} // namespace

/*
 * Tests fonts whose glyphs are pictures in a texture, whether they come from a font file, a bundle
 * or the library itself. Most tests build font data, have it loaded, create a font by name and
 * then check its measurements, the pixels it draws or the messages in the log. Font data and font
 * instances have separate lives, and several tests turn on the order in which the two are
 * released.
 */
#include "font3/DrawText.h"
#include "font3/Font.h"
#include "font3/RuntimeFontData.h"
#include "font3/Sbf2FontProvider.h"
#include "gfx/tex/CommonTexture.h"
#include "gfx/tex/Texture.h"
#include "sbf2/LoaderFast.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/swf/StageTest.h"
#include "tools/builder/sbf/SbfBuilder.h"

namespace {

using font3::BaseFont;

class BitmapFonts : public StageTest {
protected:
    // Gathers the three results of measureText, so that one comparison checks them together. The
    // default length takes in the whole text.
    static std::array<float, 3> measure(BaseFont const* font, char const* text, int length = -1) {
        std::array<float, 3> result;
        font3::measureText(font, text, result[0], result[1], result[2], length);
        return result;
    }

    /// The block font as "Changed", after a change to its stored data.
    BaseFont* loadChanged(std::function<void(font3::FontData&)> const& change) {
        // `stored` refers into the image, so the change has to come before writeImage() to reach
        // the file. The name is the same each time: whoever calls this twice must unload "Changed"
        // in between, or the second load is skipped.
        builder::Image image;
        font3::FontData& stored = support::blockFont().addTo(image);
        image.linkFile(stored.texture, "Textures/font_Blocks.tex");
        change(stored);
        data.writeImage("fonts/Changed.fnt", image);
        EXPECT_TRUE(bitmapFonts->loadFontDataFromFile("Changed"));
        return fonts->createFont("Changed");
    }
};

TEST_F(BitmapFonts, MeasureAndDrawWithSpacingKerningAndScale) {
    builder::FontBuilder kerned("Kerned");
    kerned.letterSpace = 2;
    // The pairs of 'a' are out of order and name 200 twice, so loading has to sort them and still
    // keep the -3 ahead of the 7.
    kerned.add({'a', 10, 12, 8, {}, {{'z', 9}, {200, -3}, {'a', 5}, {200, 7}}}).add({200, 20, 30, 28});
    load(kerned);
    BaseFont* const font = fonts->createFont("Kerned");
    ASSERT_TRUE(font);

    using Size = std::array<float, 3>;
    EXPECT_EQ(measure(font, ""), (Size{0, 0, 0}));
    EXPECT_EQ(measure(font, "aa"), (Size{10 + 2 + 5 + 10, 8, 4}));
    // The byte 0xC8 is character 200, also where char is signed. The width is 29; the second pair
    // would make it 39.
    EXPECT_EQ(measure(font, "a\xC8"), (Size{10 + 2 - 3 + 20, 28, 4}))
        << "the first of two equal pairs counts";
    // The cut-off letter adds neither spacing nor kerning.
    EXPECT_EQ(measure(font, "a\xC8", 1), (Size{10, 8, 4}));
    EXPECT_EQ(measure(font, "??", 9), (Size{20 + 2 + 20, 0, 0}))
        << "without a space, the widest glyph stands in";

    font->setUserScale(2);
    EXPECT_EQ(measure(font, "aa"), (Size{54, 16, 8}));
    font3::drawText(font, "a?a", 10, 50, red);
    support::Picture const picture = screen.capture();
    EXPECT_THAT(picture.at(20, 40), is(red));
    EXPECT_THAT(picture.at(75, 40), is(black));
    EXPECT_THAT(picture.at(80, 40), is(red));
    EXPECT_THAT(picture.at(80, 59), is(black));
}

TEST_F(BitmapFonts, FollowTheViewportFromTheirNativeResolution) {
    // The scales fit a viewport of 200 by 100, of which the smaller ratio counts: 400 by 400 gives
    // 0.5 and 0.25, hence 0.25. A side of 0 or UINT32_MAX is left out, so {0, 50} gives 100 / 50 =
    // 2, and with neither side the scale is 1.
    std::pair<font3::NativeResolution, float> const cases[] = {
        {{400, 400}, 0.25f}, {{800, 100}, 0.25f}, {{0, 50}, 2}, {{50, UINT32_MAX}, 4}, {{0, 0}, 1}};
    for (auto const& [native, scale] : cases) {
        // Without a viewport the screen scale has to be 1. Setting one later must reach the font
        // that already exists.
        fonts->setViewport({});
        BaseFont* const font =
            loadChanged([&](font3::FontData& stored) { stored.nativeResolution = native; });
        font->setUserScale(3);
        EXPECT_EQ(font->screenScale(), 1);
        fonts->setViewport(screen.device().getViewport());
        EXPECT_EQ(font->totalScale(), 3 * scale) << native.width << 'x' << native.height;
        // The font goes first, since data that is still in use outlives its unloading and would
        // stop the next case from loading.
        EXPECT_TRUE(fonts->destroyFont(font));
        bitmapFonts->unloadFontData("Changed");
    }
}

TEST_F(BitmapFonts, CopeWithFaultsInTheirData) {
    BaseFont const* const font = loadChanged([](font3::FontData& stored) {
        stored.textureWidth = 0;
        stored.lookup['x'] = 4;
        stored.glyphs[2].code = 70000;
    });
    EXPECT_EQ(log.count("No information about original texture width/height"), 1u);
    EXPECT_TRUE(log.contains("character with code 70000, maximum supported code is 65536")) << log.text();
    ASSERT_TRUE(font->getGlyph('a'));
    // The stored width is 0, so the coordinates must come from the real texture's width to span
    // the glyph's 10 pixels.
    EXPECT_FLOAT_EQ((font->getGlyph('a')->u1 - font->getGlyph('a')->u0) * font->getTexture()->getWidth(), 10);
    EXPECT_EQ(font->getGlyph('\t'), font->getGlyph(' '));
    EXPECT_FALSE(font->getGlyph('c')) << "it comes after the bad code";
    EXPECT_FALSE(font->getGlyph('x')) << "its index is beyond the glyphs";
    // Cut to 16 bits, this code would turn into 'a'.
    EXPECT_FALSE(font->getGlyph(0x10000 + 'a'));
}

// Both glyphs point to one table whose entries are alike and so already in order. A stable sort
// usually takes a buffer from the heap, so an allocation count of 0 shows that none was run.
TEST_F(BitmapFonts, DoNotSortAKerningTableAgainForEachGlyphThatSharesIt) {
    font3::RuntimeFontData stored("Shared", 2);
    cstl::ArrayRuntime<font3::GlyphKerning> kerning(100);
    for (font3::Glyph& glyph : stored.glyphs) {
        glyph.code = 'a';
        glyph.kerning = &kerning;
    }
    support::AllocationCounter const allocations;
    EXPECT_TRUE(stored.prepare());
    EXPECT_EQ(allocations.count(), 0u);
    // `kerning` is declared after `stored` and destroyed before it, so the glyphs must let go of
    // it first.
    for (font3::Glyph& glyph : stored.glyphs) {
        glyph.kerning = nullptr;
    }
}

TEST_F(BitmapFonts, KeepUnloadedDataUntilTheLastOfThemGoes) {
    BaseFont* const font = fonts->createFont("Blocks");
    // A weak pointer tells when the data is really freed, without keeping it alive.
    cstl::WeakPtr<font3::BaseGlyph const> const glyph = font->getGlyph('a');

    bitmapFonts->unloadFontData("Blocks");
    EXPECT_TRUE(
        log.contains("DatamngFontProvider: trying to delete fontData, while font instances exists: Blocks"));
    EXPECT_FALSE(fonts->createFont("Blocks"));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "there is no provider to create it: Blocks"));
    EXPECT_EQ(measure(font, "ab")[0], 30);

    // The unloaded data still lives through `font`, so loading takes it up again instead of
    // reading the file, and fonts can be created from it once more.
    EXPECT_TRUE(bitmapFonts->loadFontDataFromFile("Blocks"));
    EXPECT_TRUE(log.contains("skip loading font data as it already loaded: Blocks"));
    EXPECT_TRUE(fonts->destroyFont(fonts->createFont("Blocks")));
    bitmapFonts->unloadFontData("Blocks");
    // The second unloading again leaves the data to `font`, and destroying that one frees it.
    EXPECT_TRUE(glyph);
    EXPECT_TRUE(fonts->destroyFont(font));
    EXPECT_FALSE(glyph);
}

// Three ways to fail: there is no file, the file links to a texture that does not exist, or it
// holds a movie instead of a font.
TEST_F(BitmapFonts, AreNotMadeFromFilesThatFailToLoad) {
    builder::Image withoutTexture;
    withoutTexture.linkFile(support::blockFont().addTo(withoutTexture).texture, "Textures/missing.tex");
    data.writeImage("fonts/Untextured.fnt", withoutTexture);
    data.write("fonts/Movie.fnt", builder::MovieBuilder("a", 1, 1).file());
    for (std::string const name : {"Missing", "Untextured", "Movie"}) {
        EXPECT_FALSE(bitmapFonts->loadFontDataFromFile(name.c_str()));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "failed to load data from file: fonts/" + name + ".fnt"));
        EXPECT_FALSE(fonts->createFont(name.c_str()));
    }
}

/// Gives every bundled font a green texture.
class GreenBundledFonts final : public font3::Sbf2FontProvider {
public:
    ~GreenBundledFonts() override { _textures.destroyTexture(_texture); }

private:
    // The bundle in the test below links no texture, so one is put in place before the data is
    // prepared.
    void _onLoaded(font3::FontData& data) override {
        data.texture.setPointer(_texture);
        data.prepare();
    }

    // Declared ahead of _texture, whose initializer uses it.
    gfx::tex::CommonTexture& _textures = *gfx::tex::CommonTexture::instance();
    gfx::tex::Texture* _texture = _textures.createFilledTexture(1, 1, 0xFF00FF00, "green");
};

TEST_F(BitmapFonts, ComeFromBundlesAndOutliveThem) {
    GreenBundledFonts provider;
    sbf2::SBF_LOADER_FAST loader;
    // The loader works in slices, so loading and unloading both have to be driven until the status
    // is no longer under way.
    auto const finish = [&] {
        sbf2::SBF_RC status;
        while (isUnderWay(status = loader.ProcessYield(10))) {
        }
        return !isFailure(status);
    };
    auto const loadBundle = [&](uint32_t version) {
        builder::Image image;
        builder::FontBuilder("Bundled").add({'a', 10, 12, 8, {}, {{'a', 5}}}).addTo(image);
        builder::SbfBuilder bundle("/fonts.sbf");
        bundle.require(bundle.addEntry({.typeName = "Font3", .version = version}, image));
        bundle.writeTo(data.path());
        loader.LoadPrimarySBF("/fonts.sbf");
        return finish();
    };

    ASSERT_TRUE(loadBundle(20)) << log.text();
    // Names are found whatever their case.
    BaseFont const* const font = fonts->createFont("bUNDLED");
    ASSERT_TRUE(font);
    cstl::WeakPtr<font3::BaseGlyph const> const storedGlyph = font->getGlyph('a');
    loader.UnloadPrimarySBF();
    finish();
    // Here the stored glyph does go with its bundle, unlike the data of a font file, yet the font
    // keeps working: "aa" still measures 10 + 5 + 10 = 25.
    EXPECT_FALSE(storedGlyph || fonts->createFont("Bundled"));
    EXPECT_TRUE(
        log.contains("Sbf2FontProvider: trying to delete fontData, while font instances exists: Bundled"));
    EXPECT_EQ(measure(font, "aa")[0], 25);
    font3::drawText(font, "a", 10, 50, white);
    // White leaves the texture's green as it is. The glyph is 10 wide and 12 high and starts 8
    // above the baseline at 50, so it spans y 42 to 54.
    EXPECT_EQ(edgesOf(green, screen.capture()), (Edges{10, 42, 20, 54}));

    EXPECT_FALSE(loadBundle(19));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Wrong version: expected 20, provided 19"));
}

TEST_F(BitmapFonts, TheBuiltInOneHasADifferentPictureForEachCharacter) {
    BaseFont const* const font = fonts->createDefaultFont();
    ASSERT_TRUE(font);
    EXPECT_EQ(measure(font, "AB"), (std::array<float, 3>{22, 26, 2}));
    EXPECT_FALSE(font->getGlyph(127));

    screen.goToBackgroundAndBack();
    constexpr int columns = 16;
    std::set<std::vector<bool>> pictures;
    for (char first = ' '; first <= '~'; first += 3 * columns) {
        screen.nextFrame();
        for (int cell = 0; cell < 3 * columns; ++cell) {
            char const text[] = {static_cast<char>(first + cell), 0};
            // Cells are 12 by 28 with the baseline 26 down: cell 17 is in column 1 of row 1 and is
            // drawn at 12, 54.
            font3::drawText(font, text, cell % columns * 12, cell / columns * 28 + 26, white);
        }
        support::Picture const picture = screen.capture();
        for (int cell = 0; cell < 3 * columns; ++cell) {
            // The cell is cut out row by row as lit or unlit pixels, so equal shapes fall together
            // in the set.
            std::vector<bool> pixels;
            for (int pixel = 0; pixel < 12 * 28; ++pixel) {
                pixels.push_back(
                    picture.at(cell % columns * 12 + pixel % 12, cell / columns * 28 + pixel / 12).red > 127);
            }
            pictures.insert(pixels);
        }
    }
    // There are 126 - 32 + 1 = 95 characters from ' ' to '~', and two that looked the same would
    // lower the count.
    EXPECT_EQ(pictures.size(), 95u);
}

TEST(FontLibrary, ReportsWhatGoesWrongAndFreesForgottenFonts) {
    support::GlScreen const screen;
    support::LogCapture log;
    {
        crt::ComponentUse<font3::FontLibrary> const fonts;
        // A font that the library did not create, which destroyFont() has to refuse just as it
        // refuses null.
        font3::Font stranger(cstl::makeRef<font3::RuntimeFontData>("stranger", 0));
        EXPECT_TRUE(fonts->createDefaultFont() && fonts->createDefaultFont());
        EXPECT_FALSE(fonts->destroyFont(&stranger) || fonts->destroyFont(nullptr) ||
                     fonts->createFont(nullptr));
        EXPECT_THAT(log.texts(ovs::MSG_WARNING), testing::IsEmpty());
    }
    // The library ended with the scope above and reported the two default fonts that nobody had
    // destroyed.
    EXPECT_EQ(log.count("Font instance wasn't deleted"), 2u);

    font3::FontLibrary::configure({.buildDefaultFont = false});
    EXPECT_FALSE(crt::ComponentUse<font3::FontLibrary>()->createDefaultFont());
    // The configuration outlasts a single library, so the defaults are put back for later tests.
    font3::FontLibrary::configure({});
}

} // namespace

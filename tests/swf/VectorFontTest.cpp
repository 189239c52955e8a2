/*
 * Draws text with the vector font code and compares the captured picture, pixel by pixel, with
 * glyphs that FreeType renders here separately. The fixture puts one TrueType file into the game's
 * data for the tested code and opens the same file in a FreeType face of its own as the reference.
 * Other tests use tiny glyph textures and small memory pools to check eviction, clipping and
 * recovery, or hand the loader faces it has to refuse. Fonts obtained by name need loadFontData
 * before createFont.
 */
#include "font3/DrawText.h"
#include "font3/TextFormatter.h"
#include "mem/CreatePool.h"
#include "tests/support/game/GameRun.h"
#include "tests/swf/StageTest.h"
#include "vectorfont/Font3Font.h"
#include "vectorfont/VectorFontProvider.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

namespace {

class VectorFonts : public StageTest {
protected:
    // Serves as points and as pixels: at 72 dpi one point is one pixel, so size * 64 in FreeType's
    // 26.6 format means 24 pixels per em.
    static constexpr int size = 24;

    VectorFonts() {
        data.write("sans.ttf", support::readSourceFile(support::trueTypeFontPath));
        FT_Init_FreeType(&_library);
        FT_New_Face(_library, support::trueTypeFontPath, 0, &_face);
        FT_Set_Char_Size(_face, 0, size * 64, 72, 72);
    }
    // Frees the face as well, since FreeType destroys a library's faces along with it.
    ~VectorFonts() override { FT_Done_FreeType(_library); }

    /// A font whose texture has room for only 2 by 3 glyphs.
    std::unique_ptr<vectorfont::Font3Font> crampedFont() const {
        auto const face = vectorfont::Font::create("sans.ttf", size * 64, 72, 72, 160);
        return std::make_unique<vectorfont::Font3Font>(
            *cstl::makeRef<vectorfont::VectorFontData>("cramped", face, mem::defaultPool()));
    }

    /// How many pixels of a band of the picture differ from FreeType's own rendering of a white word.
    int countWrongPixels(support::Picture const& picture, std::u16string_view word, int baseline) const {
        std::vector<uint32_t> pixels(width * height);
        int pen = 0;
        for (char16_t const code : word) {
            // The FreeType library under test has no autofitter module, as the last test checks,
            // so the reference must not hint with one either.
            FT_Load_Char(_face, code, FT_LOAD_RENDER | FT_LOAD_NO_AUTOHINT);
            FT_Bitmap const& bitmap = _face->glyph->bitmap;
            for (unsigned y = 0; y < bitmap.rows; ++y) {
                for (unsigned x = 0; x < bitmap.width; ++x) {
                    // Each glyph has a border of one pixel: at pen 0, a bitmap 10 wide fills
                    // columns 1 to 10, the pen moves to 12 and the next ink starts at 13. The
                    // factor 0x010101 copies the grey value into all three colour channels, so
                    // 0x80 becomes 0x808080. Rows are stepped by pitch, which may exceed the
                    // width.
                    pixels[(baseline - _face->glyph->bitmap_top + 1 + y) * width + pen + 1 + x] =
                        bitmap.buffer[y * bitmap.pitch + x] * 0x010101u;
                }
            }
            pen += static_cast<int>(bitmap.width) + 2;
        }
        // The band starts one ascent, 23 rows, above the baseline and is 32 rows high: baseline 56
        // gives rows 33 to 64.
        return picture.countDifferences({width, height, pixels}, {0, baseline - 23, width, 32});
    }

    crt::ComponentUse<vectorfont::VectorFontProvider> provider;

private:
    FT_Library _library = nullptr;
    FT_Face _face = nullptr;
};

TEST_F(VectorFonts, DrawWhatFreeTypeRendersAlsoAfterTheBackground) {
    ASSERT_TRUE(provider->loadFontData("Sans", "sans.ttf", size, 72, 72)) << log.text();
    font3::BaseFont* const font = fonts->createFont("Sans");
    EXPECT_EQ(font->getAscent(), 23);
    EXPECT_EQ(font->getDescent(), 6);
    EXPECT_EQ(font->getGlyph(0x10000 + 'W'), font->getGlyph('W'));

    font3::TextFormatter formatter(font, wide(u"WgЖук"));
    formatter.setColor(white);
    for (int round = 0; round < 2; ++round) {
        screen.nextFrame();
        formatter.draw();
        EXPECT_EQ(countWrongPixels(screen.capture(), u"WgЖук", 23), 0) << round;
        screen.goToBackgroundAndBack();
    }
}

TEST_F(VectorFonts, DrawNothingForTheLineEndsOfOtherSystems) {
    ASSERT_TRUE(provider->loadFontData("Sans", "sans.ttf", size, 72, 72));
    font3::TextFormatter formatter(fonts->createFont("Sans"), wide(u"ok\r\n\r\nok\r"));
    // The two \n make three lines, the middle one without letters. A \r yields no quad, which
    // leaves four for the letters.
    EXPECT_EQ(formatter.getLines().size(), 3u);
    EXPECT_EQ(formatter.getBaker().quads().size(), 4u);
}

TEST_F(VectorFonts, EvictTheLeastRecentlyUsedGlyph) {
    auto const font = crampedFont();
    // Six letters fill the six cells, and asking for a again makes b the one unused for longest.
    for (char const code : std::string_view("abcdefa")) {
        font->getGlyph(code);
    }
    EXPECT_EQ(font->getGlyphEpoch(), 0u);
    font3::BaseGlyph const seventh = *font->getGlyph('g');
    // The epoch stayed 0 while cells were free and rises when g replaces b. Finding a afterwards
    // leaves it at 1, so a has kept its cell.
    EXPECT_EQ(font->getGlyphEpoch(), 1u);
    EXPECT_TRUE(seventh.u0 > 0 && seventh.v0 == 0) << "it takes the second cell, that of b";
    font->getGlyph('a');
    EXPECT_EQ(font->getGlyphEpoch(), 1u);
}

TEST_F(VectorFonts, TextsStayRightWhileTheyPushEachOthersGlyphsOut) {
    auto const font = crampedFont();
    // The third has more letters than there are cells.
    std::u16string const words[] = {u"WMЖ@Q", u"il.rt", u"abcdefghijk"};
    std::deque<font3::TextFormatter> formatters;
    for (std::u16string const& word : words) {
        // The size is read before the new formatter is added, so the boxes begin at rows 0, 33 and
        // 66, clear of the 32 rows compared for the line above.
        font3::Rect const box = {0, 33.0f * static_cast<float>(formatters.size()), width, height};
        formatters.emplace_back(font.get(), wide(word.c_str()), font3::TextFormat(), &box).setColor(white);
    }
    for (int frame = 0; frame < 2; ++frame) {
        screen.nextFrame();
        std::ranges::for_each(formatters, &font3::TextFormatter::draw);
        support::Picture const picture = screen.capture();
        for (int line = 0; line < 3; ++line) {
            EXPECT_EQ(countWrongPixels(picture, words[line], 33 * line + 23), 0) << frame << ", " << line;
        }
    }
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), testing::IsEmpty());
}

TEST_F(VectorFonts, AGlyphLargerThanItsCellStaysInsideIt) {
    // A face that claims a bounding box of 1024 units, or 12 pixels, on each side.
    std::string file = data.read("sans.ttf");
    // In a TrueType head table the magic number is at offset 12, so 24 bytes on, at offset 36,
    // come xMin, yMin, xMax and yMax, two bytes each. The replacement states its length of 8
    // because a literal with zero bytes would otherwise end at the first.
    size_t const magicNumber = file.find("\x5F\x0F\x3C\xF5");
    file.replace(magicNumber + 24, 8, std::string("\0\0\0\0\4\0\4\0", 8));
    data.write("liar.ttf", file);
    auto const face = vectorfont::Font::create("liar.ttf", size * 64, 72, 72, 28);
    ASSERT_TRUE(face);

    auto const captureTexture = [&] {
        screen.nextFrame();
        font3::drawGlyphQuad(face->getTexture(), {0, 0, 1, 1, 0, 0, 0}, 0, 0, 0, 28, 28, white);
        return screen.capture();
    };
    face->getGlyph(u'█');
    // The 12 pixels claimed plus the border make cells of 14, two by two in the 28 pixel texture.
    // The block character is larger, but its ink is cut to 13 by 13, so 784 - 169 = 615 pixels
    // stay black.
    EXPECT_EQ(captureTexture().count({0, 0, 0}, {0, 0, 28, 28}), 28 * 28 - 13 * 13);
    for (char16_t const code : {u'W', u'M', u'@'}) {
        face->getGlyph(code);
    }
    EXPECT_LT(captureTexture().count({0, 0, 0}, {14, 14, 14, 14}), 14 * 14);
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), testing::IsEmpty());
}

TEST_F(VectorFonts, OutliveTheUnloadingOfTheirData) {
    cstl::WeakPtr<vectorfont::VectorFontData> const loaded =
        provider->loadFontData("Sans", "sans.ttf", size, 0, 0);
    EXPECT_EQ(provider->loadFontData("Sans", "other.ttf", 1, 1, 1), loaded.get());
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "data is already loaded: Sans"));
    font3::BaseFont* const font = fonts->createFont("Sans");

    provider->unloadFontData("Sans");
    EXPECT_EQ(log.count("trying to unload data, while font instances exists: Sans"), 1u);
    // The name is unknown from here on and the weak pointer empty, yet the font made earlier goes
    // on drawing until destroyFont releases it.
    EXPECT_FALSE(loaded || fonts->createFont("Sans"));
    font3::drawText(font, "ok", 0, 23, white);
    EXPECT_EQ(countWrongPixels(screen.capture(), u"ok", 23), 0);
    EXPECT_FALSE(log.contains("Font destroyed!"));
    fonts->destroyFont(font);
    EXPECT_TRUE(log.contains("Font destroyed!"));
}

using VectorFontMemory = StageTest;

TEST_F(VectorFontMemory, AGlyphWithoutRoomToBeDrawnIsReportedAndTriedAgain) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "fonts", 1 << 20, mem::defaultPool(), false);
    // Configured before the manager comes into use and reset after the inner block has let go of
    // it. The font dies before the manager, and the pool pointer goes last.
    vectorfont::Manager::configure({.pool = pool});
    {
        crt::ComponentUse<vectorfont::Manager> const manager;
        data.write("sans.ttf", support::readSourceFile(support::trueTypeFontPath));
        auto const font = vectorfont::Font::create("sans.ttf", 200 * 64, 72, 72, 1024);
        ASSERT_TRUE(font) << log.text();

        // Leaves room for FreeType's picture of the letter, but not for ours, which is four times as large.
        std::vector<void*> blocks;
        while (void* const block = pool->allocate(50000, 16)) {
            blocks.push_back(block);
        }
        pool->deallocate(blocks.back());
        blocks.pop_back();
        EXPECT_EQ(font->getGlyph('W'), nullptr);
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "_renderGlyph(87) failed: not enough memory")) << log.text();

        std::ranges::for_each(blocks, [&](void* block) { pool->deallocate(block); });
        // With the blocks returned the same call succeeds, so the failure was not remembered for
        // this letter.
        vectorfont::Glyph const* const glyph = font->getGlyph('W');
        ASSERT_TRUE(glyph);
        EXPECT_GT(glyph->width, 100u);
        EXPECT_EQ(glyph->u0, 0) << "the failure took no cell";
    }
    vectorfont::Manager::configure({});
}

TEST_F(VectorFontMemory, FontsTakeLittleOfThePoolThatTheTextsShare) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "fonts", 2 << 20, mem::defaultPool(), false);
    vectorfont::Manager::configure({.pool = pool});
    {
        crt::ComponentUse<vectorfont::Manager> const manager;
        data.write("sans.ttf", support::readSourceFile(support::trueTypeFontPath));
        std::vector<cstl::RefPtr<vectorfont::Font>> created;
        // Creates fonts until the pool is exhausted. At least 30 in 2 MiB means that one may take
        // about 69900 bytes on average.
        while (auto const font = vectorfont::Font::create("sans.ttf", 24 * 64, 72, 72, 160)) {
            created.push_back(font);
        }
        EXPECT_GE(created.size(), 30u);
    }
    vectorfont::Manager::configure({});
}

TEST_F(VectorFonts, RefuseMissingDamagedAndOversizedFaces) {
    data.write("cut.ttf", data.read("sans.ttf").substr(0, 300));
    data.write("empty.ttf", "");
    // Sizes are points at 72 dpi: 500 makes glyphs too large for a 1024 by 1024 texture, and 1e30
    // exceeds what a 64-bit integer can hold.
    std::tuple<char const*, float, char const*> const cases[] = {
        {"missing.ttf", size, "[missing.ttf]: detail::FsAsyncStream::create() failed for: missing.ttf"},
        {"cut.ttf", size, "[cut.ttf]: FT_New_Face() failed with error "},
        {"empty.ttf", size, "[empty.ttf]: FT_New_Face() failed with error "},
        {"sans.ttf", 500, "is too big to fit in texture [1024][1024]"},
        {"sans.ttf", 1e30f, "Could not create font [sans.ttf]"},
    };
    for (auto const& [path, points, message] : cases) {
        log.clear();
        EXPECT_FALSE(provider->loadFontData("Bad", path, points, 72, 72));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << log.text();
        EXPECT_TRUE(log.contains(std::string("failed to load: Bad; path: ") + path));
    }
    FT_Library const library = vectorfont::Manager::instance()->library();
    EXPECT_TRUE(FT_Get_Module(library, "truetype") && FT_Get_Module(library, "smooth"));
    EXPECT_FALSE(FT_Get_Module(library, "type1") || FT_Get_Module(library, "autofitter"));
}

} // namespace

/*
 * Lays out text in a font of plain blocks and compares glyph positions, drawn bounds and log
 * messages with values worked out by hand. The fixture TextLayout supplies the font, a box of 100
 * by 100 and a way to read positions back from the baker of a formatter. Its tests cover the
 * layout rules, when a layout is repeated, clipping, and the limits on words, lines and memory.
 * The last two tests need no stage: one sends quads through a chain of affectors into a baker, the
 * other fills a short list of debug lines.
 */
#include "font3/TextFormatter.h"
#include "debug/Renderer.h"
#include "font3/FontBBOXCaluclator.h"
#include "mem/CreatePool.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/swf/StageTest.h"

namespace {

using namespace font3;

class TextLayout : public StageTest {
protected:
    /// The left edge and the baseline of each glyph.
    using Pens = std::vector<std::pair<float, float>>;

    // A glyph's quad begins 20 above its baseline, so adding 20 to the top gives the baseline.
    static Pens pensOf(TextFormatter& formatter) {
        Pens pens;
        for (GlyphQuad const& quad : formatter.getBaker().quads()) {
            pens.emplace_back(quad.bounds().left, quad.bounds().top + 20);
        }
        return pens;
    }

    Rect const box = {0, 0, 100, 100};
    BaseFont* const font = fonts->createFont("Blocks");
};

TEST_F(TextLayout, BreaksAlignsAndTabulates) {
    struct Case {
        char16_t const* text;
        TextFormat format;
        Pens pens;
    };
    // The advances are 10 for a, 20 for b, 30 for c and 10 for a space, and lines are 25 apart. In
    // the first row two words and their spaces fill 100, so the third wraps. Justified, "a b c"
    // leaves 40 free, 20 for each gap, and the last line is not stretched. Tab stops are distances
    // in units of 10 that add up: {4, 4} means 40 and 80. When repeated, the whole list starts
    // over: {2, 3} gives 20, 50, 70, 100, 120. Distances of zero or nearly zero must not hang the
    // search.
    Case const cases[] = {
        {u"ca ca ca", {.wrap = true}, {{0, 20}, {30, 20}, {50, 20}, {80, 20}, {0, 45}, {30, 45}}},
        {u"c c c c", {}, {{0, 20}, {40, 20}, {80, 20}, {120, 20}}},
        {u"a cccc a", {.wrap = true}, {{0, 20}, {0, 45}, {30, 45}, {60, 45}, {90, 45}, {0, 70}}},
        {u"  a   b  ", {}, {{0, 20}, {20, 20}}},
        {u"a\n\nb\n", {.vAlign = AlignBottom}, {{0, 45}, {0, 95}}},
        {u"a\nb", {.vAlign = AlignCenter}, {{0, 45}, {0, 70}}},
        {u"a\nb", {.vAlign = 9}, {{0, 20}, {0, 20}}},
        {u"cc", {.hAlign = AlignCenter}, {{20, 20}, {50, 20}}},
        {u"a b ", {.hAlign = AlignRight}, {{60, 20}, {80, 20}}},
        {u"a b c\na", {.hAlign = AlignJustified}, {{0, 20}, {30, 20}, {70, 20}, {0, 45}}},
        {u"c\ta\ta", {.tabs = {{4, 4}}}, {{0, 20}, {40, 20}, {80, 20}}},
        {u"ccc\ta", {.tabs = {{4, 4}}}, {{0, 20}, {30, 20}, {60, 20}, {90, 20}}},
        {u"ccc\ta", {.tabs = {{4}, 0, true}}, {{0, 20}, {30, 20}, {60, 20}, {120, 20}}},
        {u"c\ta", {.tabs = {{4, 4}, 2}}, {{0, 20}, {80, 20}}},
        {u"c\ta", {.tabs = {{0}, 0, true}}, {{0, 20}, {30, 20}}},
        {u"a\ta", {.tabs = {{2, 1}, 0, true}}, {{0, 20}, {20, 20}}},
        {u"ccc\ta", {.tabs = {{2, 1}, 0, true}}, {{0, 20}, {30, 20}, {60, 20}, {90, 20}}},
        {u"cccc\ta", {.tabs = {{2, 3}, 0, true}}, {{0, 20}, {30, 20}, {60, 20}, {90, 20}, {120, 20}}},
        {u"c\ta", {.tabs = {{1e-9f}, 0, true}}, {{0, 20}, {30, 20}}},
        {u"c\ta", {.tabs = {{1e-45f}, 0, true}}, {{0, 20}, {30, 20}}},
    };
    // One formatter serves all rows, so a row also checks that nothing is left over from the one
    // before.
    TextFormatter formatter(font, nullptr, {}, &box);
    for (Case const& each : cases) {
        SCOPED_TRACE(&each - cases);
        formatter.setText(wide(each.text));
        formatter.setFormat(each.format);
        EXPECT_EQ(pensOf(formatter), each.pens);
    }
    EXPECT_FALSE(log.contains("Trying to use tabs"));
    // Tabs need left-aligned text. The error is logged by setFormat itself, without a draw.
    formatter.setFormat({.hAlign = AlignCenter, .tabs = {{1}}});
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Trying to use tabs with non left-aligned text"));
}

TEST_F(TextLayout, IsDoneAgainOnlyWhenSomethingHasChanged) {
    TextFormatter formatter(font, wide(u"a b"), {}, &box);
    // A layout would fill the baker again.
    auto const laysOut = [&](auto const& action) {
        // Emptying the baker makes a layout visible: if draw finds the old one still valid, the
        // baker stays empty. The capacity is kept, so that a refill needs no new memory.
        formatter.getBaker().reset(FontBaker::keepCapacity);
        action();
        formatter.draw();
        return !formatter.getBaker().quads().empty();
    };
    // Setting equal values again, or just another colour, must not cause a layout.
    EXPECT_FALSE(laysOut([&] {
        formatter.setText(wide(u"a b"));
        formatter.setFormat({});
        formatter.setRect(box);
        formatter.setFont(font);
        formatter.setColor(red);
    }));
    EXPECT_TRUE(laysOut([&] { font->setUserScale(2); }));
    EXPECT_TRUE(laysOut([&] { screen.goToBackgroundAndBack(); }));
    font->setUserScale(1);

    support::AllocationCounter const allocations(mem::defaultPool());
    // The box moves without changing its size, so the glyphs only shift by 5.
    formatter.setRect({5, 5, 105, 105});
    // The new text is the tail of the formatter's own text, so source and destination overlap.
    formatter.setText(formatter.getText() + 2);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    EXPECT_EQ(pensOf(formatter), (Pens{{5, 25}}));
}

TEST_F(TextLayout, IsClippedAndItsBoundsAreThoseOfWhatWasDrawn) {
    Rect const narrow = {50, 10, 100, 45};
    TextFormatter formatter(font, wide(u"cccc\nb\na"), {}, &narrow);
    formatter.setColor(green);
    formatter.draw();
    // The second c begins at 80 and reaches 105 uncut, past the right edge at 100, while the
    // third, at 110, is left out. The second line is cut at the bottom edge, 45, and the third
    // lies below it.
    EXPECT_EQ(formatter.getDrawnBounds(), (Rect{50, 10, 105, 45}));
    EXPECT_EQ(edgesOf(green, screen.capture()), (Edges{50, 10, 105, 45}));

    formatter.setOffset(0, 500);
    formatter.draw();
    // When nothing is drawn the bounds become empty instead of keeping those of the draw before;
    // the same holds below without a font.
    EXPECT_EQ(formatter.getDrawnBounds(), Rect());
    formatter.setOffset(0, 0);
    formatter.setFont(nullptr);
    formatter.draw();
    EXPECT_EQ(formatter.getDrawnBounds(), Rect());
}

TEST_F(TextLayout, StopsAtItsLimitsAndWhenMemoryRunsOut) {
    std::u16string manyWords;
    for (int word = 0; word < 130; ++word) {
        manyWords += u"a ";
    }
    TextFormatter formatter(font, wide(manyWords.c_str()), {}, &box);
    // The constructor already lays the text out, and the message comes once, not for each word too
    // many.
    EXPECT_EQ(log.count("reformatText: too many words"), 1u);
    ASSERT_EQ(formatter.getLines().size(), 2u);
    // All 130 words survive: 128 in the first line and the other 2 in a second one, although the
    // text has no line break.
    EXPECT_EQ(formatter.getLines()[1].words.size(), 2u);
    formatter.setText(wide(std::u16string(300, u'\n').c_str()));
    EXPECT_EQ(log.count("reformatText: too many lines"), 1u);
    EXPECT_EQ(formatter.getLines().size(), 258u);

    mem::PoolPtr smallPool;
    mem::createBufferPool(smallPool, "small", 4096, mem::defaultPool(), false);
    // From here to the last line only EXPECT is used: a failed ASSERT would leave the test at
    // once, with the small pool still configured for the tests that follow.
    FontLibrary::configure({.pool = smallPool});
    TextFormatter starved(font, wide(u"ab"), {}, &box);
    // The text still fits into the pool but its 500 glyphs do not, so the baker goes on with the 2
    // it has room for.
    starved.setText(wide(std::u16string(500, u'a').c_str()));
    EXPECT_TRUE(
        log.contains("FontBaker: not enough memory: glyphs, trying to keep current size available: 2"));
    EXPECT_EQ(pensOf(starved).size(), 2u);
    // 5000 characters of 2 bytes exceed the 4096 of the pool by themselves. The formatter then
    // holds an empty text, not a null pointer or the old one.
    starved.setText(wide(std::u16string(5000, u'a').c_str()));
    EXPECT_TRUE(log.contains("setText: not enough memory: text"));
    EXPECT_EQ(*starved.getText(), 0);
    FontLibrary::configure({});
}

TEST(GlyphAffectors, TrimTextureCoordinatesAndColourByPosition) {
    FontBaker result;
    result.reset(3);
    FontCustomRecolorRenderAffector recolor(result);
    recolor.color = 1;
    recolor.table.pushGrowing({4, 2});
    // Affectors are chained from the end: clip passes its quads to recolor, which passes them to
    // result.
    FontClipRenderAffector clip(recolor, {95, 0, 100, 5});
    for (uint32_t const index : {4, 5, 0}) {
        clip.render({{{90, 0, 0, 0}, {110, 0, 1, 0}, {110, 10, 1, 1}, {90, 10, 0, 1}}, 0, index, nullptr});
    }
    ASSERT_EQ(result.quads().size(), 3u);
    // The quad runs from 90 to 110, so cutting it at 95 and 100 leaves the texture from 5/20 =
    // 0.25 to 10/20 = 0.5.
    EXPECT_THAT(result.quads()[0].vertices[GlyphQuad::TopLeft], testing::FieldsAre(95, 0, 0.25f, 0));
    EXPECT_THAT(result.quads()[0].vertices[GlyphQuad::BottomRight], testing::FieldsAre(100, 5, 0.5f, 0.5f));
    // Index 4 still has the base colour 1 and index 5 has 2. Going back to 0 gives 1 again, so the
    // lookup may not rely on rising indexes.
    EXPECT_THAT((std::array{result.quads()[0].color, result.quads()[1].color, result.quads()[2].color}),
                testing::ElementsAre(1, 2, 1));
}

TEST(DebugCircles, RunCounterClockwiseFromTheTopUntilTheListIsFull) {
    // A null list is accepted and ignored, and a circle of 0 segments adds no line.
    debug::Renderer::addCircle2D(nullptr, {0, 0}, 1, 0, 4);
    debug::Renderer list(3);
    debug::Renderer::addCircle2D(&list, {0, 0}, 1, 0, 0);
    debug::Renderer::addCircle2D(&list, {0.5f, 0.5f}, 0.1f, 0x8800FFFF, 4);
    // With y pointing down, 0.4 is the top; the path goes on to the left, the bottom and the
    // right. The fourth line, back to the top, no longer fits into the list of 3.
    float const corners[][2] = {{0.5f, 0.4f}, {0.4f, 0.5f}, {0.5f, 0.6f}, {0.6f, 0.5f}};
    ASSERT_EQ(list.commands().size(), 3u);
    for (size_t index = 0; index < 3; ++index) {
        debug::Renderer::Command const& line = list.commands()[index];
        EXPECT_EQ(line.type, debug::Renderer::CommandType::Line2D);
        for (size_t end = 0; end < 2; ++end) {
            EXPECT_NEAR(line.points[end].x, corners[index + end][0], 1e-6);
            EXPECT_NEAR(line.points[end].y, corners[index + end][1], 1e-6);
        }
    }
}

} // namespace

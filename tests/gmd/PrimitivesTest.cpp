/*
 * Draws debug primitives on the 200 by 100 screen and checks where their ink lands. Screen shapes
 * take fractions of the screen, apart from the circle given in pixels, while world shapes go
 * through the camera, which puts the point (x, y) at pixel (100 + 10x, 50 - 10y). Most tests hand
 * a primitive to show, which passes it to the manager and returns one frame's picture. The text
 * tests load a block font whose letters have known widths, so that sizes can be worked out by
 * hand.
 */
#include "datamng/LoadFile.h"
#include "game/cam/GameCamera.h"
#include "game/target/Target.h"
#include "gfx/tex/Texture.h"
#include "gmd/Mark.h"
#include "gmd/ScreenPrimitives.h"
#include "gmd/Text.h"
#include "gmd/WorldPrimitives.h"
#include "math/R3d.h"
#include "tests/gmd/DebugStage.h"
#include "tools/builder/gfx/TextureBuilder.h"

using namespace gmd;
using support::isNear;
using support::Picture;
using support::Rgb;

namespace {

constexpr Rgb black{0, 0, 0};
constexpr Rgb white{255, 255, 255};

struct Pixel {
    int x, y;
};

/// Left, top, right and bottom.
using Edges = std::array<int, 4>;

// Right and bottom lie one past the last inked pixel: a single dot at (3, 4) gives 3, 4, 4, 5. The
// bottom needs no maximum because rows are visited downwards. An empty picture gives its width and
// height, then two zeros.
Edges edgesOfInk(Picture const& picture) {
    Edges edges{picture.width(), picture.height(), 0, 0};
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (picture.at(x, y) != black) {
                edges = {std::min(edges[0], x), std::min(edges[1], y), std::max(edges[2], x + 1), y + 1};
            }
        }
    }
    return edges;
}

/// A line on the border of two pixels may light either.
auto areNear(Edges const& edges) {
    return testing::Pointwise(testing::DoubleNear(1), edges);
}

// Counts in a 4 by 4 window, since a line may fall on either side of a pixel border, and the
// tolerance admits softened colours.
int inkAround(Picture const& picture, Pixel pixel, Rgb color = white) {
    constexpr int tolerance = 40;
    return picture.count(color, {pixel.x - 2, pixel.y - 2, 4, 4}, tolerance);
}

class Primitives : public DebugStage {
protected:
    /// Draws the primitive alone, once.
    Picture show(Primitive* primitive) {
        // The manager owns the primitive from here on. Its default lifetime covers a single frame,
        // so it is gone from the next picture.
        manager().put(primitive);
        return draw();
    }
};

TEST_F(Primitives, EachHasItsOutline) {
    // A quarter turn about z, moved to the right.
    constexpr math::Matrix43 turned{{{0, 1, 0}, {-2, 0, 0}, {0, 0, 1}, {3, 0, 0}}};
    struct Case {
        char const* name;
        Primitive* primitive;
        Edges edges;
        // A spot on the outline that must have ink, while the blank one lies nearby or inside and
        // must have none. Together they tell shapes with equal edges apart.
        Pixel inked;
        Pixel blank;
    };
    // The 3D line runs from x -2 to 4 and y -1 to 3, so from pixel 80 to 140 and from 60 up to 20.
    // The cube's size is half an edge: the matrix doubles one side, so it reaches 2 * 2 * 10 = 40
    // pixels to either side of 130.
    Case const cases[] = {
        {"line", LineUcs::create()->from(0.1f, 0.2f)->to(0.5f, 0.6f), {20, 20, 100, 60}, {60, 40}, {30, 55}},
        {"circle", Circle::create()->pos(0.25f, 0.4f)->size(0.3f), {20, 10, 80, 70}, {71, 19}, {50, 40}},
        {"circle in pixels",
         CircleScreen::create()->pos(150, 60)->size(30),
         {120, 30, 180, 90},
         {129, 81},
         {150, 60}},
        {"outline", Rect::create()->rect(0.1f, 0.2f, 0.5f, 0.6f), {20, 20, 100, 60}, {100, 40}, {60, 40}},
        {"solid",
         Rect::create()->rect(0.5f, 0.6f, 0.1f, 0.2f)->solid(true),
         {20, 20, 100, 60},
         {30, 50},
         {110, 40}},
        {"3D line", Line3d::create()->from(-2, -1, 0)->to(4, 3, 5), {80, 20, 140, 60}, {110, 40}, {90, 25}},
        {"sphere", Sphere::create()->pos(2, 1, 0)->size(3), {90, 10, 150, 70}, {141, 19}, {147, 13}},
        {"ellipsoid",
         Ellipsoid::create()->from(-8, 0, -1)->to(0, 4, 1),
         {20, 10, 100, 50},
         {88, 16},
         {97, 12}},
        {"box", Box::create()->from(4, 3, 1)->to(-2, -1, -1), {80, 20, 140, 60}, {80, 40}, {110, 40}},
        {"cube", Cube::create()->transform(turned)->size(2), {90, 30, 170, 70}, {130, 70}, {130, 50}},
        {"axes", Axes::create()->transform(turned)->size(4), {50, 10, 138, 54}, {138, 50}, {150, 50}},
        {"cylinder",
         Cylinder::create()->pos(1, -2, 0)->size(4)->height(5),
         {70, 20, 150, 70},
         {70, 25},
         {110, 75}},
        {"cone", Cone::create()->pos(1, -2, 0)->size(4)->height(5), {70, 20, 150, 70}, {130, 45}, {75, 25}},
        {"capsule",
         Capsule::create()->from(-3, 0, 0)->to(3, 0, 0)->size(2),
         {50, 30, 150, 70},
         {100, 30},
         {52, 32}},
        {"ball",
         Capsule::create()->from(1, 1, 0)->to(1, 1, 0)->size(3),
         {80, 10, 140, 70},
         {131, 19},
         {137, 13}},
    };
    for (auto const& [name, primitive, edges, inked, blank] : cases) {
        SCOPED_TRACE(name);
        Picture const picture = show(primitive);
        EXPECT_THAT(edgesOfInk(picture), areNear(edges));
        EXPECT_GT(inkAround(picture, inked), 0);
        EXPECT_EQ(inkAround(picture, blank), 0);
    }
}

TEST_F(Primitives, ColorsTakeAlphaFirstAndAxesEndInTheirOwn) {
    auto const fill = [] { return Rect::create()->solid(true); };
    EXPECT_THAT(show(fill()->color3f(1, 0.5f, 0)).at(9, 9), isNear({255, 127, 0}));
    // Alpha is the first argument, so this is blue at half strength over black, about 127.
    EXPECT_THAT(show(fill()->color4f(0.5f, 0, 0, 1)).at(9, 9), isNear({0, 0, 127}));

    Picture const axes = show(Axes::create()->size(4));
    // An axis of 4 units is 40 pixels long, so x ends at 140 in red and y ends at row 10 in green.
    EXPECT_GT(inkAround(axes, {139, 50}, {255, 0, 0}), 0);
    EXPECT_GT(inkAround(axes, {100, 11}, {0, 255, 0}), 0);
}

TEST_F(Primitives, ANearerLineHidesAFartherOneUnlessThatIsOnTop) {
    for (bool const onTop : {false, true}) {
        // The camera stands at z 20, so the red line at z 10 is nearer than the white one at -10,
        // and both fall on row 50.
        manager().put(Line3d::create()->from(-5, 0, 10)->to(5, 0, 10)->color(0xFFFF0000));
        Picture const picture = show(Line3d::create()->from(-5, 0, -10)->to(5, 0, -10)->onTop(onTop));
        EXPECT_EQ(inkAround(picture, {100, 50}) > 0, onTop);
    }
}

TEST_F(Primitives, ATexturedRectangleShowsItsTextureUprightWhileThatLives) {
    auto const texels = builder::Texels::fromArgb(2, 2, {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFFFFFF00});
    builder::TextureBuilder("four", texels).writeTo(stage.data.path());
    TexturedRect* const rectangle = TexturedRect::create()->rect(0.1f, 0.1f, 0.5f, 0.9f);
    // The lifetime must outlast two frames, because the same rectangle is drawn again after its
    // texture is gone.
    manager().put(rectangle)->lifetime(10);
    {
        auto const texture = datamng::loadFile<gfx::tex::Texture>("Textures/four.tex");
        rectangle->texture(texture.get());
        Picture const picture = draw();
        EXPECT_THAT(picture.at(40, 30), isNear({255, 0, 0}, 12));
        EXPECT_THAT(picture.at(80, 30), isNear({0, 255, 0}, 12));
        EXPECT_THAT(picture.at(40, 70), isNear({0, 0, 255}, 12));
    }
    // The rectangle did not keep the texture loaded, so once the block above ends it is filled
    // with plain white.
    EXPECT_THAT(draw().at(40, 30), isNear(white));
}

TEST_F(Primitives, ATargetOutlinesItsAreasForAMoment) {
    cstl::ScopedSingleton<cam::GameCamera> const game;
    *game->getCamera() = camera;
    target::Target target;
    target.addArea(math::mIdentity, {-5, 0, 0}, 2, 0, nullptr);
    target.addArea(math::mIdentity, {5, 0, 0}, 2, 4, nullptr);
    target.debugDraw();

    draw(0.04f);
    Picture const picture = draw(0.04f);
    // The first area is a circle of radius 2 round pixel (50, 50), which gives the left edge 30
    // and the bottom 70. The second adds a red line at x 150 that rises 4 units to row 10.
    EXPECT_THAT(edgesOfInk(picture), areNear({30, 10, 150, 70}));
    EXPECT_GT(inkAround(picture, {150, 30}, {255, 0, 0}), 0);
    EXPECT_EQ(draw().count(black, picture.area()), 200 * 100);
}

class Texts : public Primitives {
protected:
    Texts() { stage.load(support::blockFont()); }

    static Text* blocks(char const* text) { return Text::create(text)->font("Blocks"); }
};

TEST_F(Texts, AreLaidOutInTheirBox) {
    // The box spans pixels 20 to 80 across and 10 to 90 down, and its text starts in the top left
    // corner.
    auto const cornered = [](char const* text) {
        return blocks(text)->rect(0.1f, 0.1f, 0.4f, 0.9f)->align(font3::AlignLeft, font3::AlignTop);
    };
    EXPECT_THAT(edgesOfInk(show(blocks("b"))), areNear({90, 38, 110, 63}));
    EXPECT_THAT(edgesOfInk(show(cornered("b")->scale(2))), areNear({20, 10, 60, 60}));
    // Unwrapped, the text would take 30 + 10 + 30 = 70 pixels in a box 60 wide, so it breaks at
    // the space.
    EXPECT_THAT(edgesOfInk(show(cornered("c c")->wrap(true))), areNear({20, 10, 50, 60}));
    EXPECT_THAT(edgesOfInk(show(cornered("a")->border(true))), areNear({20, 10, 80, 90}));
    EXPECT_THAT(show(blocks("b")->color(0xFF00FF00)).at(100, 50), isNear({0, 255, 0}));
}

TEST_F(Texts, MeasureThemselvesAndCutWhatIsTooLong) {
    Text* const text = blocks("a\nb c");
    // The second line is the wider one: b 20, space 10 and c 30 make 60 pixels. Sizes are returned
    // as fractions of the screen.
    EXPECT_FLOAT_EQ(text->getWidth(), 60.0f / 200);
    EXPECT_FLOAT_EQ(text->getHeight(), (25.0f + 5 + 25) / 100);
    r3dRECT box{};
    text->getRectR3d(&box);
    EXPECT_THAT(std::vector({box.x1, box.y1, box.x2, box.y2}), testing::ElementsAre(0, 0, 1, 1));

    // The text is cut to 511 characters of 10 pixels each, which makes 5110.
    EXPECT_FLOAT_EQ(text->text(std::string(600, 'a').c_str())->getWidth(), 5110.0f / 200);
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "Buffer size is not enough"));
    EXPECT_EQ(text->text(nullptr)->getWidth(), 0);
    // This text was never put, so the test has to destroy it itself.
    safeDestroy(text);
}

TEST_F(Texts, KeepTheirFontWhenANewOneFailsAndCanGoBackToTheDefault) {
    // Taken before the text exists, so that the last check can show that every font it used was
    // released.
    uint32_t const fontsBefore = stage.fonts->fonts().size();
    Text* const text = Text::create("b");
    float const defaultWidth = text->getWidth();
    // The failed font leaves "Blocks" in place, where b is 20 of 200 pixels wide.
    EXPECT_FLOAT_EQ(text->font("Blocks")->font("Missing")->getWidth(), 0.1f);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Text primitive failed to set new font: Missing"));
    EXPECT_EQ(text->font(nullptr)->getWidth(), defaultWidth);
    EXPECT_NE(defaultWidth, 0.1f);
    safeDestroy(text);
    EXPECT_EQ(stage.fonts->fonts().size(), fontsBefore);
}

TEST_F(Texts, AMarkShowsItsFirstEightLinesAtItsPoint) {
    Mark* const mark = Mark::create()->font("Blocks")->font("Missing")->pos(-5, 4, 0)->scale(0.2f);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Mark primitive failed to set new font: Missing"));
    manager().put(mark->text("a\n\nb\na\na\na\na\na\nc\nc\nc"))->lifetime(10);
    // At a scale of 0.2 the widest line shown, b, takes 20 * 0.2 = 4 pixels. The c lines come
    // ninth and later; had they been drawn, the right edge would be at 56.
    EXPECT_THAT(edgesOfInk(draw()), areNear({50, 6, 54, 46}));
    mark->text("");
    EXPECT_EQ(draw().count(black, {0, 0, 200, 100}), 200 * 100);
}

TEST(TextsWithoutFonts, OutliveTheFontLibrary) {
    support::GlScreen const screen;
    Manager::configure(64 * 1024);
    crt::ComponentUse<Manager> const manager;
    Text* text = nullptr;
    {
        // The library ends before the manager does, while both texts are still on the manager's
        // list.
        crt::ComponentUse<font3::FontLibrary> const library;
        text = Text::create("text");
        manager->put(text);
        manager->put(Mark::create()->text("mark"));
        EXPECT_GT(text->getHeight(), 0);
    }
    cam::Camera camera;
    manager->render(&camera);
    EXPECT_EQ(screen.capture().count(black, {0, 0, 64, 64}), 64 * 64);
    // Without a library the setters can still be chained, and the text simply measures 0.
    EXPECT_EQ(text->text("other")->font(nullptr)->scale(2)->getWidth(), 0);
    EXPECT_EQ(text->getHeight(), 0);
}

} // namespace

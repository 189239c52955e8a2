/*
 * Draws small built movies on a stage and compares the captured pixels, and the names that picks
 * return, with expected values. Each test places shapes, clips and texts in a builder movie, shows
 * it to get a playing instance, and then changes that instance and draws again. Expected edges are
 * left, top, right and bottom in screen pixels on a stage of 200 by 100. Text sizes follow from
 * the Blocks font: a, b and c are 10, 20 and 30 pixels wide and a line is 25 high. Later steps of
 * a test build on the state that earlier ones left.
 */
#include "gfx/LineRenderer/LineRenderer.h"
#include "gfx/tex/CommonTexture.h"
#include "lang/StringTranslator.h"
#include "swf/Movie.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/swf/StageTest.h"
#include "tools/builder/gfx/TextureBuilder.h"

namespace {

using builder::Box;
using builder::Clip;
using builder::MovieBuilder;

class MovieDrawing : public StageTest {
protected:
    // One colour throughout, so whichever texel is sampled, a pixel tells which texture was used.
    void writeTexture(std::string const& name, gfx::Argb color) const {
        builder::TextureBuilder(name, builder::Texels::filled(2, 2, color)).writeTo(data.path());
    }

    /// 32 by 32 texels: red on the left, blue on the right.
    void writeHalves() const {
        std::vector<gfx::Argb> pixels;
        for (int texel = 0; texel < 32 * 32; ++texel) {
            // The texels run row by row: number 47 is column 15 of the second row and still red,
            // number 48 is blue.
            pixels.push_back(texel % 32 < 16 ? red : blue);
        }
        builder::TextureBuilder("halves", builder::Texels::fromArgb(32, 32, pixels)).writeTo(data.path());
    }

    // As large as the stage, so one movie pixel is one screen pixel until a test sets a rectangle
    // or a position.
    MovieBuilder movie{"movie", width, height};
};

TEST_F(MovieDrawing, NestedAnimationsShowTheRightPixelsAndPicksAgreeWithThem) {
    writeHalves();
    // At half the screen's size, so that every movie pixel is doubled.
    MovieBuilder scene("scene", width / 2, height / 2, 2);
    scene.setBackground(0xFF202020);
    Clip& wheel = scene.clip("wheel", 5).framesPerSecond(10);
    // Centred on the clip's origin, so the flag turns about its own middle and frame 4 has red on
    // the right.
    wheel.place(scene.rectangle(Box::centered(20, 10), {.name = "flag", .texture = "halves"}))
        .tween(4, {.degrees = 180});
    Clip& cart = scene.clip("cart", 5).framesPerSecond(10);
    // Tint multiplies and glow adds, so the white body is green in frame 0 and half green plus
    // half red in frame 4.
    cart.place(scene.rectangle({-15, -15, 30, 30}, {.name = "body"}), {.tint = {0, 1, 0, 1}})
        .tween(4, {.tint = {0, 0.5f, 0, 1}, .glow = {0.5f, 0, 0, 0}});
    cart.place(wheel).tween(4, {.y = 4});
    // This tint comes on top of the cart's own and halves only the blue, which tells the flag's
    // two halves apart.
    scene.root().place(cart, {.x = 20, .y = 25}).tween(1, {.x = 60, .y = 25, .tint = {1, 1, 0.5f, 1}});
    scene.root().place(scene.text("title", "ab", {.font = "Blocks", .color = 0xFFFFFF00}), {.x = 80, .y = 1});
    auto const ref = show(scene);
    swf::FlashInstance& instance = *ref->getFlashInstance();

    // Goes over the whole stage and picks at each pixel that shows one of the colours. The colours
    // therefore have to be unique to the shape or text they stand for. An empty name means that
    // nothing may be hit there.
    auto const expectPicksToAgree = [&](support::Picture const& picture,
                                        std::map<gfx::Argb, std::string> const& names) {
        for (auto const& [color, name] : names) {
            int pixels = 0;
            int misses = 0;
            for (int index = 0; index < width * height; ++index) {
                if (picture.at(index % width, index / width).distanceTo(rgb(color)) < 3) {
                    ++pixels;
                    misses += pick(index % width, index / width) != name;
                }
            }
            // Without a lower bound, a colour that is missing from the picture would pass with no
            // misses at all.
            EXPECT_GT(pixels, 300) << name;
            EXPECT_EQ(misses, 0) << name;
        }
    };

    EXPECT_EQ(std::pair(instance.getOriginalMovieWidthUCS(), instance.getOriginalMovieHeightUCS()),
              std::pair(0.5f, 0.5f));
    support::Picture const first = draw();
    // In the movie the body reaches from 20 - 15 to 20 + 15 across and from 25 - 15 to 25 + 15
    // down; doubled, that gives these edges.
    EXPECT_EQ(edgesOf(green, first), (Edges{10, 20, 70, 80}));
    EXPECT_THAT(first.at(22, 42), is(red));
    EXPECT_THAT(first.at(58, 58), is(blue));
    // Only the anchor is doubled, from 80, 1 to 160, 2. The letters keep their 10 + 20 by 25
    // pixels. Picks answer with the letters, not with the name "title".
    EXPECT_EQ(edgesOf(0xFFFFFF00, first), (Edges{160, 2, 190, 27}));
    expectPicksToAgree(
        first, {{0xFF202020, ""}, {green, "body"}, {red, "flag"}, {blue, "flag"}, {0xFFFFFF00, "ab"}});

    // Plays the clips below the root while the root stays in frame 0. At 10 frames a second, 0.25
    // seconds lead to frame 2, the middle of the tweens that end in frame 4.
    instance.subMoviePlayChildren("/", 0, -1, false, nullptr);
    movies->update(0.25f);
    support::Picture const quarterTurn = draw();
    // The flag now stands upright around 20, 27 in the movie, which is 30 to 50 across and 34 to
    // 74 down on the screen, with its red half on top.
    EXPECT_THAT(quarterTurn.at(40, 38), is(red));
    EXPECT_THAT(quarterTurn.at(40, 70), is(blue));
    // Halfway the green tint is 0.75 and the red glow 0.25, which are 0xBF and 0x40.
    EXPECT_THAT(quarterTurn.at(22, 54), is(0xFF40BF00));

    // Holds the root in its second frame, while the clips, which do not loop, run out the second
    // and stop in frame 4.
    instance.play(1, 1, false);
    movies->update(1);
    support::Picture const last = draw();
    // The body is half red and half green here, and the root's tint leaves both as they are. Its
    // centre at 60, 25 gives 45 to 75 across, doubled to 90 to 150.
    EXPECT_EQ(edgesOf(0xFF808000, last), (Edges{90, 20, 150, 80}));
    // After the half turn blue is on the left, dimmed to 0x80 by the root's tint of 0.5.
    EXPECT_THAT(last.at(102, 58), is(0xFF000080));
    expectPicksToAgree(last, {{0xFF202020, ""}, {0xFF808000, "body"}, {red, "flag"}, {0xFF000080, "flag"}});

    instance.subMoviePlayChildren("/", 0, -1, true, nullptr);
    instance.play(0, -1, true);
    // Counting starts only after playback is set to loop, so what is measured is the steady
    // running of updates and renders, which has to do without the heap.
    support::AllocationCounter const allocations;
    for (int count = 0; count < 10; ++count) {
        movies->update(0.05f);
        movies->render(0, 100, true);
    }
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

// Both movies fill the stage, so a single point tells which one is uppermost in the picture and
// which one takes the touch. Levels, depth, input checking and hiding are then changed step by
// step to drive the two answers apart.
TEST_F(MovieDrawing, LevelsOrderThePicturesAndDepthsThePicks) {
    movie.root().place(movie.rectangle({0, 0, width, height}, {.name = "red", .color = red}));
    MovieBuilder other("other", width, height);
    other.root().place(other.rectangle({0, 0, width, height}, {.name = "blue", .color = blue}));
    other.root().place(other.rectangle({0, 0, 20, 20}, {.color = green}));
    other.root().place(other.rectangle({width + 1, 0, 20, 20}, {.color = white}));
    auto redRef = show(movie);
    auto const blueRef = show(other);
    // Gives the colour on top and the picked name as one string, so "red/blue" means that red is
    // seen but blue is touched.
    auto const top = [&] {
        support::Picture const picture = draw();
        return (picture.at(50, 10) == rgb(red) ? "red/" : "blue/") + pick(50, 10);
    };

    EXPECT_EQ(top(), "blue/blue");
    EXPECT_EQ(pick(5, 10), "blue") << "a shape without a name lets touches through";
    // Blue lies at level 50 too, as the ranges rendered below show. Setting red to that same level
    // is enough to put it above blue.
    redRef->setLevel(50);
    EXPECT_EQ(top(), "red/red");
    // The depth brings blue to the front for picks only; the picture still goes by level.
    blueRef->getFlashInstance()->setZCoord(0);
    EXPECT_EQ(top(), "red/blue");
    // Blue gives up its touches to red, and at level 49 red falls behind blue in the picture, so
    // both answers swap.
    blueRef->getFlashInstance()->setCheckInput(false);
    redRef->setLevel(49);
    EXPECT_EQ(top(), "blue/red");
    blueRef->setHidden(true);
    EXPECT_EQ(top(), "red/red");

    swf::FlashInstance* hit = nullptr;
    // The pick also hands back the instance, which has to be the one behind the red reference.
    EXPECT_TRUE(swf::FlashManager::pick(50, 10, &hit));
    EXPECT_EQ(hit, redRef->getFlashInstance());
    EXPECT_FALSE(swf::FlashManager::pick(100, 50)) << "the two triangles meet there";
    redRef.reset();
    // The pointer still holds the red instance from the pick above, so this also checks that a
    // miss sets it back to null.
    EXPECT_FALSE(swf::FlashManager::pick(50, 10, &hit) || hit);

    blueRef->setHidden(false);
    // Both ends of the range count: 0 to 49 and 51 to 100 leave blue out, while 50 to 50 draws it.
    for (auto const& [low, high, color] : {std::tuple(0, 49, black), {51, 100, black}, {50, 50, blue}}) {
        screen.nextFrame();
        movies->render(low, high, true);
        EXPECT_THAT(screen.capture().at(50, 10), is(color));
    }
    // Half the stage is 100 by 50 pixels, and the position is that of the centre: 100 - 50 and 50
    // - 25 give the left and top edges.
    blueRef->getFlashInstance()->setRect(0, 0, 0.5f, 0.5f);
    blueRef->getFlashInstance()->setPosition2(0.5f, 0.5f);
    EXPECT_EQ(edgesOf(blue, draw()), (Edges{50, 25, 150, 75}));
    // At half size this shape would begin at 50 + 201 / 2 = 150.5, well on the screen, so only
    // clipping to the movie's rectangle can keep it out of the picture.
    EXPECT_EQ(edgesOf(white, draw()), Edges()) << "it lies outside the rectangle";
    // The movie is back at its full size, centred on 150, 50, so its corner is at 50, 0 and the
    // green square is 20 pixels wide again.
    blueRef->getFlashInstance()->setPosition(0.75f, 0.5f);
    EXPECT_EQ(edgesOf(green, draw()), (Edges{50, 0, 70, 20}));
}

TEST_F(MovieDrawing, LargeEmptyAndDeeplyNestedShapesAreDrawnAndHitWhole) {
    // Lays right-angled triangles with legs of 4 pixels in rows of 50. For example, number 51 has
    // its corner at 4, 4.
    auto const stripes = [](int count) {
        std::vector<MovieBuilder::Corner> corners;
        for (int index = 0; index < count; ++index) {
            float const x = static_cast<float>(index % 50 * 4), y = static_cast<float>(index / 50 * 4);
            corners.insert(corners.end(), {{x, y}, {x + 4, y}, {x, y + 4}});
        }
        return corners;
    };
    movie.root().place(movie.triangles(stripes(1250), {.color = red}));
    // Invisible and 52 pixels down, below the 12 rows or 48 pixels of "many", so it cannot take
    // picks from that shape.
    movie.root().place(movie.triangles(stripes(600), {.name = "too many", .color = 0}), {.y = 52});
    movie.root().place(movie.triangles(stripes(600), {.name = "many", .color = green}));
    movie.root().place(movie.triangles({}, {.name = "none"}));
    Clip* outer = &movie.root();
    for (int depth = 0; depth < 100; ++depth) {
        Clip& inner = movie.clip("c");
        // The glows add up through the levels to 1 + 99 * 0.01 = 1.99 in blue, more than a colour
        // can hold.
        outer->place(inner, {.glow = {0, 0, depth == 0 ? 1.0f : 0.01f, 0}});
        outer = &inner;
    }
    outer->place(movie.rectangle({2, 2, 2, 2}, {.color = black}));
    // Placed after the deep nest, so it shows that drawing goes on behind the nest and that none
    // of its glow is left over.
    movie.root().place(movie.rectangle({6, 2, 2, 2}, {.color = red}));
    auto const ref = show(movie);

    support::Picture const picture = draw();
    for (int index = 0; index < 1250; ++index) {
        // One pixel right of the corner in the top row of each triangle. The small rectangles
        // cover only rows 2 and 3, so they do not disturb these checks.
        int const x = index % 50 * 4 + 1, y = index / 50 * 4;
        ASSERT_THAT(picture.at(x, y), is(index < 600 ? green : red)) << index;
        ASSERT_EQ(pick(x, y) == "many", index < 600) << index;
    }
    // This point is 3 right of and 3 below the last corner of the first row. As 3 + 3 exceeds the
    // leg of 4, it is outside the triangle though inside its bounding box.
    EXPECT_EQ(pick(199, 3), "");
    draw();
    // The second draw is there to show that the message is not repeated with each frame. What did
    // not fit cost "many" none of its triangles, as the loop above found.
    EXPECT_EQ(log.count("Pricker: not enough memory to store shape points"), 1u) << log.text();
    // The black rectangle shows the sum of the glows, capped at full blue instead of running over.
    EXPECT_THAT(picture.at(3, 3), is(blue));
    EXPECT_THAT(picture.at(7, 3), is(red));
}

TEST_F(MovieDrawing, TrianglesAreFittedToTheRegionOfTheirTexture) {
    writeHalves();
    // Adds a textured triangle whose record asks for fitting to the right half of the texture,
    // texels 16 to 32. A corner's u becomes u * 2 + 16 texels, while v stays as it is. The first x
    // is part of the name, so the two shapes with the same texture can be told apart. The returned
    // name belongs to the builder's shape and lives as long as the movie.
    auto const addFitted = [&](std::vector<MovieBuilder::Corner> const& corners, std::string const& texture) {
        swf::Shape& shape =
            movie.triangles(corners, {.name = texture + std::to_string(corners[0].x), .texture = texture});
        swf::Shape::Texture& record = *shape.shapes->texture;
        record.fit = 1;
        record.uMin = 16, record.uMax = 32, record.vMin = 0, record.vMax = 32;
        record.uScale = 2, record.vScale = 1, record.uOffset = 16, record.vOffset = 0;
        movie.root().place(shape);
        return shape.name;
    };
    // In texels the first is twice as wide as its region, and the second has no area.
    char const* const wide = addFitted({{10, 10, 0, 0}, {110, 10, 16, 0}, {10, 60, 0, 32}}, "halves");
    char const* const flat = addFitted({{1, 2, 0, 0}, {3, 4, 16, 16}, {5, 9, 32, 32}}, "halves");
    // A movie's bytes under a texture's name: the file exists but is no texture.
    data.write("Textures/wrong.tex", MovieBuilder("wrong", 1, 1).file());
    char const* const untextured = addFitted({{1, 2, 3, 4}, {5, 6, 7, 8}, {9, 1, 2, 4}}, "wrong");
    auto const ref = show(movie);
    // The unusable texture must not keep the movie from loading.
    ASSERT_TRUE(ref->getFlashInstance()) << log.text();

    // Reads the corners from the loaded data, not from the builder, so they are seen after the
    // loader's fitting.
    auto const vertices = [&](char const* name) {
        std::vector<float> numbers;
        swf::Shape const& shape = *movies->getDataByName("movie")->root->findByName(name)->asShape();
        for (swf::Shape::Vertex const& vertex : shape.shapes->getVertices()) {
            numbers.insert(numbers.end(), {vertex.x, vertex.y, vertex.u, vertex.v});
        }
        return numbers;
    };
    // The second corner maps to texel 16 * 2 + 16 = 48, twice as far from 16 as the region allows.
    // The triangle is cut to half its width, so x goes from 110 to 60 and u ends at 32 / 32 = 1.
    EXPECT_THAT(vertices(wide), testing::ElementsAre(10, 10, 0.5, 0, 60, 10, 1, 0, 10, 60, 0.5, 1));
    // The texels 16, 0 and 48, 16 and 80, 32 lie on one line, so no smaller triangle can be worked
    // out. The positions stay and u is limited to the region's end.
    EXPECT_THAT(vertices(flat), testing::ElementsAre(1, 2, 0.5, 0, 3, 4, 1, 0.5, 5, 9, 1, 1));
    // With no texture size to divide by, positions and coordinates stay as they were written.
    EXPECT_THAT(vertices(untextured), testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 1, 2, 4));
    EXPECT_THAT(draw().at(30, 20), is(blue));
}

// Shows two instances of one movie side by side. A replacement changes the shared data and so both
// of them, while an override belongs to the controller of one instance.
TEST_F(MovieDrawing, ReplacementsReachAllInstancesAndOverridesOnlyOne) {
    writeTexture("red", red);
    writeTexture("green", green);
    writeTexture("blue", blue);
    Clip& icon = movie.replaceableClip("icon", 3);
    icon.place(movie.rectangle({0, 0, 100, 50}, {.name = "picture", .texture = "red"}));
    Clip& badge = movie.clip("badge");
    // A clip nested in the icon with a texture of its own; its pixel has to stay red through all
    // replacements of the icon.
    badge.place(movie.rectangle({0, 50, 100, 50}, {.texture = "red"}));
    icon.place(badge);
    movie.root().place(icon);
    movie.root().place(movie.replaceableClip("empty"));
    auto const first = show(movie);
    swf::FlashRef const second("movie");
    swf::FlashInstance& instance = *first->getFlashInstance();
    // Shifts the second instance right by half the stage, so that x 150 shows what x 50 shows in
    // the first.
    second.getFlashInstance()->setRect(0.5f, 0, 1.5f, 1);
    // Another frame than the first instance's, so the replacement cannot be tied to the frame
    // being shown.
    second.getFlashInstance()->getMovieController("icon")->gotoFrame(2);
    auto const expectColors = [&](gfx::Argb left, gfx::Argb right) {
        support::Picture const picture = draw();
        EXPECT_THAT((std::array{picture.at(50, 10), picture.at(150, 10), picture.at(50, 90)}),
                    testing::ElementsAre(is(left), is(right), is(red)));
    };

    EXPECT_TRUE(instance.replaceByTexture("icon", "Textures/blue.tex"));
    EXPECT_TRUE(instance.replaceByTexture("icon", "Textures/green.tex"));
    // The second replacement let go of the first one's texture.
    EXPECT_FALSE(datamng::ExtPtr<>("Textures/blue.tex").isLoaded());
    std::tuple<char const*, char const*, char const*> const failures[] = {
        {"icon", "Textures/none.tex", "Failed load texture from file Textures/none.tex"},
        {"none", "Textures/red.tex", "Failed to find movie controller by path none"},
        {"icon/badge", "Textures/red.tex", "Failed to find replaceable character icon/badge"},
        {"empty", "Textures/red.tex",
         "Cannot replace texture, cause character empty has no shape childrens"}};
    // None of these failures may undo the green replacement, which is checked right after the
    // loop.
    for (auto const& [path, file, message] : failures) {
        EXPECT_FALSE(instance.replaceByTexture(path, file));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << log.text();
    }
    expectColors(green, green);
    // The replaced picture is not found by picks, although its shape has a name.
    EXPECT_EQ(pick(50, 10), "");

    gfx::tex::CommonTexture& textures = *gfx::tex::CommonTexture::instance();
    gfx::tex::Texture* const made = textures.createFilledTexture(1, 1, blue, "made");
    swf::MovieController& controller = *instance.getMovieController("icon");
    controller.setTextureOverride(made);
    EXPECT_EQ(controller.getTextureOverride(), made);
    // The override wins over the replacement, but only in the instance whose controller holds it.
    expectColors(blue, green);
    EXPECT_TRUE(instance.replaceByGfxTexture("icon", made));
    expectColors(blue, blue);
    // The texture is now in use both as override and as replacement. Destroying it has to clear
    // both, so the pictures turn white instead of using a texture that is gone.
    textures.destroyTexture(made);
    EXPECT_FALSE(controller.getTextureOverride());
    expectColors(white, white);
}

TEST_F(MovieDrawing, TextsLieAroundTheirAnchorAndGrowWithTheirMatrices) {
    struct Case {
        builder::TextStyle style;
        float scale;
        Edges edges;
    };
    Case const cases[] = {
        {{}, 1, {100, 50, 130, 75}},
        {{.hAlign = font3::AlignRight, .vAlign = font3::AlignBottom}, 1, {70, 25, 100, 50}},
        {{.hAlign = font3::AlignCenter, .vAlign = font3::AlignCenter}, 2, {70, 25, 130, 75}},
    };
    // The anchor stays at 100, 50 while alignment and scale move the edges around it: the centred
    // case at scale 2 is 60 by 50 pixels and so reaches 30 left and 25 up. The copy is needed
    // because the font is set on it.
    for (Case each : cases) {
        MovieBuilder label("label", width, height);
        each.style.font = "Blocks";
        label.root().place(label.text("text", "ab", each.style), {.x = 100, .y = 50, .scale = each.scale});
        auto const ref = show(label);
        ref->getFlashInstance()->setCheckInput(false);
        // Enlarged glyphs fade out at their edges.
        EXPECT_THAT(edgesOf(white, draw()),
                    testing::Pointwise(testing::DoubleNear(each.scale - 1), each.edges));
        // The left edge belongs to the text and the right edge does not. The text is found
        // although the instance does not check input.
        EXPECT_EQ(pick(each.edges[0], each.edges[1] + 1), "ab");
        EXPECT_EQ(pick(each.edges[2], each.edges[1] + 1), "");
        // The next round builds another movie under the same name, which must not find this one
        // still loaded.
        movies->unloadAll();
    }
}

TEST_F(MovieDrawing, TextsKeepTheirSizeAndDirectionHoweverTheirClipIsTurned) {
    constexpr int turnFrames = 8;
    MovieBuilder wheel("wheel", width, height, turnFrames + 1);
    // The tween turns the clip by 45 degrees a frame, yet the expected edges are the same for all
    // nine frames.
    wheel.root()
        .place(wheel.text("text", "ab", {.font = "Blocks"}), {.x = 50, .y = 25})
        .tween(turnFrames, {.x = 50, .y = 25, .degrees = 360});
    auto const ref = show(wheel);
    // Twice as high as wide.
    ref->getFlashInstance()->setRect(0, 0, 1, 2);
    for (int frame = 0; frame <= turnFrames; ++frame) {
        ref->getFlashInstance()->play(frame, frame, false);
        EXPECT_THAT(edgesOf(white, draw()),
                    testing::Pointwise(testing::DoubleNear(1), (Edges{50, 50, 80, 75})))
            << frame;
    }
}

TEST_F(MovieDrawing, AllOfAMovieLiesAtItsDepth) {
    movie.setBackground(blue);
    movie.root().place(movie.rectangle({0, 0, 50, 50}, {.color = red}));
    movie.root().place(movie.text("text", "ab", {.font = "Blocks"}), {.x = 100, .y = 50});
    auto const ref = show(movie);
    // Fills the depth buffer with 0.5 before rendering and counts which of background, shape and
    // text come through. A count of 1 or 2 would mean that the parts lie at different depths.
    auto const countVisibleParts = [&](float depth) {
        ref->getFlashInstance()->setZCoord(depth);
        screen.nextFrame();
        screen.device().clear(gfx::rhw::Device::ClearDepth, 0, 0.5f, 0);
        movies->render(0, 100, true);
        support::Picture const picture = screen.capture();
        return std::ranges::count_if(std::array{blue, red, white},
                                     [&](gfx::Argb part) { return edgesOf(part, picture) != Edges(); });
    };
    EXPECT_EQ(countVisibleParts(-1), 3);
    EXPECT_EQ(countVisibleParts(0.4f), 3);
    EXPECT_EQ(countVisibleParts(0.6f), 0);
}

TEST_F(MovieDrawing, ATextsScaleAndLanguageAreItsOwn) {
    movie.root().place(movie.text("text", "@z:2@a", {.font = "Blocks"}));
    auto const ref = show(movie);
    // Fetched anew for each use, because createInstance further down gives the reference another
    // instance.
    auto const label = [&] { return ref->getFlashInstance()->getLabelController("text"); };
    auto const widthOf = [&](char const* text) {
        label()->setText(text);
        return edgesOf(white, draw())[2];
    };
    // The scale in this text counts for this text only; the next check finds the label's own scale
    // of 2 unchanged.
    EXPECT_EQ(widthOf("@z:0@a"), 0);
    // Twice 20 is 40, less the pixel that fades out at the edge.
    EXPECT_EQ(widthOf("b"), 39) << "the scale that the movie gave the label";
    label()->forceSetFontScale(1);
    EXPECT_EQ(widthOf("@z:2@b"), 39);
    EXPECT_EQ(widthOf("b"), 20);

    // Static because the hook is a plain function pointer, for which the lambda must not capture
    // anything.
    static char16_t const* translation = nullptr;
    cstl::StringTranslator::findTranslation = [](char const*) { return wide(translation); };
    // The key stays the same while its translation changes, so each setText has to look it up
    // again.
    for (auto const& [text, expected] : {std::pair(u"a", 10), {u"c", 30}}) {
        translation = text;
        EXPECT_EQ(widthOf("key"), expected);
    }
    translation = u"@z:2@a";
    ref->createInstance("movie");
    translation = u"b";
    EXPECT_EQ(widthOf("key"), 20) << "a translation's scale is not the label's";
    // The hook is global and would otherwise translate the texts of the tests that follow.
    cstl::StringTranslator::findTranslation = nullptr;
}

TEST_F(MovieDrawing, LabelsChangeWhatIsShown) {
    movie.root().place(movie.text("text", "a", {.font = "Blocks", .tabStops = {5}}));
    movie.root().place(movie.text("fallback", "", {.font = "Unknown"}));
    auto const ref = show(movie);
    swf::FlashInstance& instance = *ref->getFlashInstance();
    swf::LabelController& label = *instance.getLabelController("text");
    // At load an unknown font is replaced by the default one; setFont at the end of this test
    // makes the text vanish instead.
    EXPECT_TRUE(log.contains("Text cannot create font: 'Unknown'; for label: ''; using default font."));
    EXPECT_TRUE(instance.getLabelController("fallback")->getFont());
    auto const size = [&] {
        Edges const edges = edgesOf(white, draw());
        return std::pair(edges[2], edges[3]);
    };

    // The tab stop puts b at 50, so it ends at 70. A scale without digits counts as zero and shows
    // nothing, and a very long fraction still reads as 1. Without the closing sign the whole
    // "@z:2a" is plain text, five characters of 10 pixels.
    std::pair<char const*, std::pair<int, int>> const texts[] = {
        {"a\tb", {70, 25}},
        {"@z:2@a", {19, 49}},
        {"b", {20, 25}},
        {"@z:@b", {0, 0}},
        {"@z:1.0000000000000000000000009@c", {30, 25}},
        {"@z:2a", {50, 25}},
    };
    for (auto const& [text, expected] : texts) {
        label.setText(text);
        EXPECT_EQ(size(), expected) << text;
        EXPECT_STREQ(label.getText(), text);
    }
    label.setText("\x80");
    // The lone byte is not valid UTF-8 and is read as in code page 1252.
    EXPECT_EQ(label.getTextW()[0], u'€');

    label.setTextW(wide(u"c c c"));
    // Wide text leaves no narrow text behind to be returned.
    EXPECT_STREQ(label.getText(), "");
    // A width of 0.4 is 80 pixels. "c c" takes 30 + 10 + 30 = 70 and fits, so the third c goes to
    // a second line.
    label.setSizes(0.4f, 1);
    EXPECT_EQ(size(), std::pair(70, 50));
    label.setText("");
    EXPECT_EQ(size(), std::pair(0, 0));
    label.setTextW(nullptr);
    label.setText("c");
    // Null is refused and the text stays "c", as the width of 30 below confirms.
    label.setText(nullptr);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "setText was called with null text!"));

    instance.setRect(0, 0, 3, 2);
    EXPECT_EQ(size(), std::pair(30, 25));
    instance.setScaleFontsByRect(true);
    // The rectangle is 3 by 2 and the smaller factor counts: 60 by 50, less the faded pixel.
    EXPECT_EQ(size(), std::pair(59, 49));
    label.forceSetFontScale(0.5f);
    // The arguments are alpha, red, green and blue. A red of 256 comes out as 0, so the text is
    // plain green; its scale of 0.5 and the rectangle's factor of 2 cancel out.
    EXPECT_TRUE(instance.setTextColorByLabelARGB("text", 255, 256, 255, 0));
    EXPECT_EQ(edgesOf(green, draw()), (Edges{0, 0, 30, 25}));

    crt::ComponentUse<gfx::LineRenderer> const lines;
    label.setDebugHighlight(true);
    // The middle of the 30 by 25 pixel text.
    EXPECT_THAT(draw().at(15, 12), is(red));
    label.setDebugHighlight(false);
    // Here the components are limited to 0 to 1, so -1 gives no red and 600 gives full blue.
    label.setColor1(1, -1, 0, 600);
    EXPECT_EQ(edgesOf(blue, draw()), (Edges{0, 0, 30, 25}));
    label.setFont("Unknown");
    EXPECT_EQ(edgesOf(blue, draw()), Edges());
}

} // namespace

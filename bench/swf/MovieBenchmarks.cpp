/*
 * Times Flash movies and formatted text as a frame would update and draw them. Each benchmark sets
 * up a MovieStage with its content and passes a frame function to measure. That function is run a
 * few times to warm up, then thirty times to count allocations, and only then timed. The variants
 * differ in whether GL takes part and in whether the text is laid out again for every draw.
 */
#include "font3/TextFormatter.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/movies/MovieStage.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

namespace {

constexpr int screenWidth = 1280;
constexpr int screenHeight = 720;
constexpr int movieCount = 200;
constexpr int moviesInARow = 20;
constexpr float frameSeconds = 1.0f / 60;

/// With `isWithoutGl` the thread gives up its context for the length of the measurement. GL calls
/// then return at once, and only the engine's share of the time remains.
template <class Frame>
void measure(benchmark::State& state, support::MovieStage const& stage, bool isWithoutGl, Frame frame) {
    // The first frames lay the texts out and compile the shaders.
    for (int count = 0; count < 3; ++count) {
        frame();
    }
    {
        // The figure is the total of the thirty frames, so one allocation per frame shows as 30.
        support::AllocationCounter const allocations;
        for (int count = 0; count < 30; ++count) {
            frame();
        }
        auto const allocationCount = static_cast<double>(allocations.count());
        state.counters["allocations"] = allocationCount;
    }
    // Completes the GL work of the frames so far, while the thread still has its context.
    glFinish();
    if (isWithoutGl) {
        stage.screen.device().leaveContext();
    }
    for (auto _ : state) {
        frame();
        glFinish();
    }
    // The context has to be back before the caller destroys its stage and its texts.
    if (isWithoutGl) {
        stage.screen.device().enterContext(gfx::ios::oes20::Context::Drawing);
    }
}

/// A button that can be hit, with a caption and three sparks that turn and fade in a clip of their own.
void writeButton(std::string const& folder) {
    using builder::Box;
    builder::TextureBuilder("atlas", builder::Texels::filled(64, 64, 0xC0FF8040)).writeTo(folder);
    builder::MovieBuilder button("button", 64, 72);
    builder::Clip& sparks = button.clip("sparks", 30);
    for (float const x : {-20, 0, 20}) {
        sparks.place(button.rectangle(Box::centered(8, 8), {.texture = "atlas"}), {.x = x})
            .tween(29, {.x = x, .y = 20, .degrees = 180, .alpha = 0});
    }
    button.root().place(button.rectangle({2, 2, 60, 68}, {.name = "face", .texture = "atlas"}));
    button.root().place(sparks, {.x = 32, .y = 40});
    button.root().place(button.text("caption", "ab ca", {.font = "Blocks"}), {.x = 4, .y = 4, .scale = 0.5f});
    button.writeTo(folder);
}

void movies(benchmark::State& state, bool isWithoutGl) {
    // The hit tester's configuration is global. It is changed before the stage exists and restored
    // after the inner block has destroyed the stage.
    auto const usualHitTester = swf::prick::Pricker::configuration();
    swf::prick::Pricker::configure({.pointCapacity = 8192});
    {
        support::MovieStage const stage(screenWidth, screenHeight);
        stage.load(support::blockFont());
        // The files must be in the stage's folder before the references below ask for the movie by
        // name.
        writeButton(stage.data.path());
        // Keeps the references for the length of the measurement. A deque does not move its
        // elements as it grows.
        std::deque<swf::FlashRef> refs;
        for (int index = 0; index < movieCount; ++index) {
            swf::FlashInstance& instance = *refs.emplace_back("button").getFlashInstance();
            // Places each movie in the middle of its cell, in fractions of the screen. Movie 45 is
            // in column 5 of row 2, so x = 5.5 / 20 = 0.275 and y = 2.5 / 10 = 0.25.
            instance.setPosition((static_cast<float>(index % moviesInARow) + 0.5f) / moviesInARow,
                                 (static_cast<float>(index / moviesInARow) + 0.5f) /
                                     (movieCount / moviesInARow));
            instance.subMoviePlayChildrenRandomly("/", 0, -1, true, nullptr);
        }
        measure(state, stage, isWithoutGl, [&] {
            stage.movies->update(frameSeconds);
            stage.movies->render(0, 100, true);
        });
    }
    swf::prick::Pricker::configure(usualHitTester);
}

/// A paragraph of 400 letters, drawn as it is beside laid out anew for each draw.
void paragraph(benchmark::State& state, bool laysOut) {
    support::MovieStage const stage(screenWidth, screenHeight);
    stage.load(support::blockFont());
    std::vector<utils::Utf16> text;
    for (int word = 0; word < 100; ++word) {
        // Four letters and a space, a hundred times over, give the wrapping places to break the
        // lines.
        text.insert(text.end(), {'a', 'b', 'c', 'a', ' '});
    }
    // The formatter receives only a pointer, so the text needs this zero to mark its end.
    text.push_back(0);
    font3::BaseFont* const font = stage.fonts->createFont("Blocks");
    {
        // The inner block ends the formatter before the font it uses is destroyed.
        font3::TextFormatter formatter(font, text.data(), {.wrap = true});
        // Measured without GL, so the difference between the two variants is the cost of the
        // layout.
        measure(state, stage, true, [&] {
            if (laysOut) {
                formatter.reformatText();
            }
            formatter.draw();
            stage.hud->flush();
        });
    }
    stage.fonts->destroyFont(font);
}

BENCHMARK_CAPTURE(movies, engine, true)->Name("Movies/engine")->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(movies, withGl, false)->Name("Movies/withGl")->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(paragraph, kept, false)->Name("Paragraph/unchanged")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(paragraph, anew, true)->Name("Paragraph/laidOut")->Unit(benchmark::kMicrosecond);

} // namespace

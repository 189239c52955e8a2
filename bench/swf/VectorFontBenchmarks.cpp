/*
 * Times FreeType rendering glyphs from a font file that is read through one of two streams: the
 * engine's FsAsyncStream or PlainStream, which passes each request straight on. withStream copies
 * the font into the stage's folder and picks the stream, and rasterise opens a face on it and
 * renders a run of letters in every iteration.
 */
#include "fs/async/File.h"
#include "tests/support/movies/MovieStage.h"
#include "vectorfont/Manager.h"
#include "vectorfont/detail/FsAsyncStream.h"

#include <benchmark/benchmark.h>
#include <filesystem>

#include FT_FREETYPE_H

namespace {

/// The baseline: hands each piece that FreeType asks for over to the file thread.
struct PlainStream : FT_StreamRec {
    explicit PlainStream(char const* path) : FT_StreamRec{}, file(path) {
        size = file->getSize();
        read = [](FT_Stream stream, unsigned long offset, unsigned char* buffer, unsigned long count) {
            fs::async::FileHandle const& source = static_cast<PlainStream*>(stream)->file;
            bool const isRead = count > 0 && source->readSync(static_cast<uint32_t>(offset),
                                                              static_cast<uint32_t>(count), buffer);
            // FreeType also calls this with a count of 0 to seek, and then 0 means success. For a
            // real read, 0 tells it that the read has failed.
            return isRead ? count : 0;
        };
    }

    fs::async::FileHandle file;
};

/// What a frame pays for so many different letters that have outgrown their font's texture.
void rasterise(benchmark::State& state, FT_Stream stream) {
    auto const letters = static_cast<FT_ULong>(state.range(0));
    auto const pixels = static_cast<FT_UInt>(state.range(1));
    FT_Open_Args arguments{};
    arguments.flags = FT_OPEN_STREAM;
    arguments.stream = stream;
    FT_Face face = nullptr;
    FT_Open_Face(vectorfont::Manager::instance()->library(), &arguments, 0, &face);
    // A width of 0 means the same as the height.
    FT_Set_Pixel_Sizes(face, 0, pixels);
    for (auto _ : state) {
        for (FT_ULong letter = 0; letter < letters; ++letter) {
            // The codes run on from 'A', so 36 letters end at 'd' (65 + 35 = 100). A code that the
            // font lacks renders its missing glyph instead.
            FT_Load_Char(face, 'A' + letter, FT_LOAD_RENDER);
        }
    }
    // The face reads from the stream, so it has to be closed before the caller lets the stream go.
    FT_Done_Face(face);
}

void withStream(benchmark::State& state, bool keepsBlocks) {
    support::MovieStage const stage(64, 64);
    std::filesystem::copy(support::trueTypeFontPath, stage.data.path("sans.ttf"));
    crt::ComponentUse<vectorfont::Manager> const manager;
    if (keepsBlocks) {
        // The temporary stream lives until the end of this statement and so for the whole of
        // rasterise.
        rasterise(state, vectorfont::detail::FsAsyncStream::create("sans.ttf", mem::defaultPool()).get());
    } else {
        PlainStream plain("sans.ttf");
        rasterise(state, &plain);
    }
}

void setUp(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgNames({"letters", "pixels"})->Args({36, 100})->Args({256, 32});
    benchmark->Unit(benchmark::kMillisecond)->UseRealTime();
}

BENCHMARK_CAPTURE(withStream, blocks, true)->Name("VectorGlyphs/blocks")->Apply(setUp);
BENCHMARK_CAPTURE(withStream, plain, false)->Name("VectorGlyphs/plain")->Apply(setUp);

} // namespace

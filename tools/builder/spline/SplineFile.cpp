/*
 * Runs the game's spline writer on a stream in memory, and returns what it wrote as a vector.
 */
#include "tools/builder/spline/SplineFile.h"

#include "spline/SplineWriter.h"

namespace builder {

std::vector<std::byte> buildSplineFile(std::vector<math::spline::KeySpline::Key> const& keys,
                                       math::spline::format::SplineType type) {
    constexpr uint64_t blockSize = 4096;
    auto* const memory = new fs::FILE_STREAM_MEM_WRITE(blockSize);
    fs::Closing<fs::FILE_TIO_CHUNK_WRITER> const writer(fs::FILE_TIO_CHUNK_WRITER::Wrap(memory));
    math::spline::writeSpline(*writer, type, keys);

    // The bytes are copied out while `writer` is still in scope, since it wraps the stream that
    // holds them.
    std::vector<std::byte> file(static_cast<size_t>(memory->GetFileSize()));
    memory->FillMemoryPtr(file.data(), file.size());
    return file;
}

} // namespace builder

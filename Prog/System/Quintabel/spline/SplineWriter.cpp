/*
 * Stores a spline as nested chunks. `mathSplSaveBin` checks the samples, opens the file, copies
 * the samples into keys and hands them to `writeSpline`, which writes a file header, a name and
 * one entry that holds the type, the sizes and the key list. The checks come first because opening
 * replaces the file at that path.
 */
#include "spline/SplineWriter.h"

#include "fs/System.h"
#include "ovs/Log.h"
#include "spline/UniformSpline.h"

namespace math::spline {

void writeSpline(fs::FILE_TIO_CHUNK_WRITER& writer, format::SplineType type,
                 std::span<KeySpline::Key const> keys) {
    fs::TioChunkHeader entry;
    writer.WriteDWordChunk(format::FileHeader, format::fileVersion);
    writer.WriteStringChunk(format::FileName, "Spline");
    writer.BeginChunk(format::Entry, &entry, format::entrySignature);
    writer.WriteDWordChunk(format::Type, type);
    writer.WriteDWordChunk(format::ValueDimension, 1);
    writer.WriteDWordChunk(format::ArgumentDimension, 1);
    writer.WriteDWordChunk(format::KeySize, sizeof(float));

    // Chunks end in the reverse order of their beginning: the keys, then the list, then the entry.
    // A header must live until its `EndChunk`, so `entry` and `list` are declared outside the
    // loop.
    fs::TioChunkHeader list;
    writer.BeginChunk(format::KeyList, &list, static_cast<uint32_t>(keys.size()));
    for (KeySpline::Key const& key : keys) {
        fs::TioChunkHeader keyEntry;
        writer.BeginChunk(format::KeyEntry, &keyEntry);
        // A uniform key is its value alone; the others have a zero word and the time in front of
        // it.
        if (type != format::UniformKeys) {
            writer.WriteDWord(0);
            writer.WriteFloat(key.time);
        }
        writer.WriteFloat(key.value);
        writer.EndChunk(&keyEntry);
    }
    writer.EndChunk(&list);
    writer.EndChunk(&entry);
}

} // namespace math::spline

bool mathSplSaveBin(math::spline::UniformSpline const* spline, char const* path) {
    constexpr char logChannel[] = "mathSplSaveBin";
    constexpr uint32_t countMultiple = 4;
    if (!spline || spline->count == 0) {
        return false;
    }
    // Before the file is opened, so that a refused spline does not destroy an existing one.
    if (spline->count % countMultiple != 0) {
        OVS_LOG_ERROR(logChannel) << "Wrong number of keypoints " << spline->count << " in spline";
        return false;
    }
    fs::FILE_STREAM* const file =
        fs::System::OpenFile(path, fs::OPEN_FILE_WRITE, fs::OPEN_FILE_SHARE_READ, fs::OPEN_FILE_CREATEALWAYS);
    if (!file) {
        OVS_LOG_ERROR(logChannel) << "Failed to open file " << path << " for writing";
        return false;
    }
    auto* const writer = fs::FILE_TIO_CHUNK_WRITER::Wrap(file);
    if (!writer) {
        // No writer has taken the stream over, so it is closed here.
        file->Close();
        return false;
    }

    // Only the values are filled in, since `writeSpline` leaves out the times of uniform keys.
    std::vector<math::spline::KeySpline::Key> keys(spline->count);
    for (uint32_t i = 0; i < spline->count; ++i) {
        keys[i].value = spline->values[i];
    }
    writeSpline(*writer, math::spline::format::UniformKeys, keys);
    return writer->Close();
}

bool mathSplSaveTxt(math::spline::UniformSpline const*, char const*) {
    OVS_LOG_ERROR("mathSplSaveTxt") << "Function not implemented";
    return false;
}

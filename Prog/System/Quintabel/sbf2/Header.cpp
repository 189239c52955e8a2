/*
 * Parses the chunks of a primary file into a Header. readFile() checks the signature and version,
 * then hands each chunk to readChunk() until the stated body size is used up. Tables are only
 * located and checked against their chunk here; their records aren't read. A false result at any
 * level ends the parse, and the partly filled Header is dropped.
 */
#include "sbf2/Header.h"

#include "ovs/Log.h"
#include "ovs/Path.h"
#include "sbf2/Format.h"
#include "sbf2/Status.h"
#include "str/CString.h"

namespace sbf2 {
namespace {

constexpr size_t headerStringCapacity = 64;
/// There are some ten kinds. Where a damaged size takes content for chunks, each would be logged.
constexpr int maxChunks = 1000;

uint32_t readNumber(cstl::ByteReader& reader) {
    reader.align(format::numberAlignment);
    return reader.read<uint32_t>();
}

/// Stops short of a terminator that doesn't fit the capacity.
std::string readString(cstl::ByteReader& reader, size_t capacity) {
    std::string text;
    // A capacity of 64 counts the terminator, so at most 63 characters are taken.
    while (text.size() + 1 < capacity) {
        char const character = reader.read<char>();
        if (character == '\0') {
            break;
        }
        text += character;
    }
    return text;
}

bool readTarget(cstl::ByteReader& reader) {
    std::string const target = readString(reader, ovsMaxPath);
    // readFile() reads the next chunk id without aligning, so the padding after the string is
    // skipped here.
    reader.align(format::numberAlignment);
    if (!str::equalsI(target, format::target)) {
        OVS_LOG_ERROR(logChannel) << "SBF file: unsupported target";
        return false;
    }
    return true;
}

bool readFileId(cstl::ByteReader& reader) {
    uint32_t const id = readNumber(reader);
    if (id != 0) {
        OVS_LOG_ERROR(logChannel) << "SBF_FILE_ID mismatch for child SBF files: read " << id << ", expected "
                                  << 0;
    }
    return id == 0;
}

bool readTable(cstl::ByteReader& reader, uint32_t chunkSize, uint32_t recordSize, Header::Table& table) {
    // 64 bits keep the sums from wrapping: 0x10000000 import entries of 16 bytes would come to 0
    // in 32 bits and pass the check. The chunk size covers the count too, so a 60-byte chunk at
    // position 100 holds a count and two 28-byte file records, from 104 to 160.
    uint64_t const chunkEnd = uint64_t{reader.position()} + chunkSize;
    table.count = readNumber(reader);
    table.offset = static_cast<uint32_t>(reader.position());
    // The next chunk is found by the size, even where the count leaves bytes unused.
    reader.seek(chunkEnd);
    return table.offset + uint64_t{table.count} * recordSize <= chunkEnd ||
           refuseFormat("a table is larger than its chunk");
}

/// The chunks that hold a string or a number end with it, whatever their size says.
bool readChunk(cstl::ByteReader& reader, uint32_t id, uint32_t size, Header& header) {
    switch (id) {
    case format::FirstStringChunk:
        header.firstString = readString(reader, headerStringCapacity);
        return true;
    case format::SecondStringChunk:
        header.secondString = readString(reader, headerStringCapacity);
        return true;
    case format::ShortInfoChunk:
        readString(reader, ovsMaxPath);
        return true;
    case format::InfoChunk:
        header.info = reader.readCString();
        return true;
    case format::TargetChunk:
        return readTarget(reader);
    case format::FileIdChunk:
        return readFileId(reader);
    case format::FileTableChunk:
        return readTable(reader, size, format::fileRecordSize, header.files);
    case format::ImportTableChunk:
        return readTable(reader, size, format::importEntrySize, header.imports);
    default:
        if (std::ranges::count(format::ignoredChunks, id) == 0) {
            OVS_LOG_WARNING(logChannel) << "Wrong chunk ID: " << id;
        }
        // An unknown chunk is passed over by its stated size and doesn't fail the file.
        reader.skip(size);
        return true;
    }
}

bool readFile(cstl::ByteReader& reader, Header& header) {
    auto const signature = reader.read<uint32_t>();
    auto const bodySize = reader.read<uint32_t>();
    if (!reader.ok() || signature != format::FileChunk) {
        return refuseFormat("wrong signature");
    }
    // The body starts after the first two words and includes the version, so with the file at
    // position 0 a size of 100 ends it at 108.
    uint64_t const bodyEnd = uint64_t{reader.position()} + bodySize;
    if (readNumber(reader) != format::version) {
        OVS_LOG_CRITICAL(logChannel) << "Wrong SBF file version";
        return false;
    }
    for (int count = 1; reader.position() < bodyEnd; ++count) {
        auto const id = reader.read<uint32_t>();
        auto const size = reader.read<uint32_t>();
        // A failed read leaves no usable id, so it skips the chunk and falls through to the
        // refusal below.
        if (reader.ok() && !readChunk(reader, id, size, header)) {
            return false;
        }
        if (!reader.ok() || count > maxChunks) {
            return refuseFormat("wrong chunk entry");
        }
    }
    return true;
}

} // namespace

std::optional<Header> Header::read(cstl::Bytes image) {
    cstl::ByteReader reader(image);
    Header header;
    return readFile(reader, header) ? std::optional(std::move(header)) : std::nullopt;
}

bool refuseFormat(char const* problem) {
    OVS_LOG_ERROR(logChannel) << "Wrong SBF file format: " << problem;
    return false;
}

} // namespace sbf2

#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/ByteReader.h"

#include <vector>

namespace fs::async {
class File;
}

namespace datamng {

class FileHeader;

/// One section as the directory describes it. It points into its `FileHeader`.
struct SectionEntry {
    uint32_t referenceCount() const {
        return static_cast<uint32_t>(referenceOffsets.size() / sizeof(uint32_t));
    }

    /// Where a reference to another file lies in the data.
    uint32_t referenceOffset(uint32_t index) const;

    /// The file that a stored reference names; null for a bad index or name.
    char const* fileName(uint32_t index) const;

    FileHeader const* header;
    std::endian byteOrder;
    char const* name;
    uint32_t fileOffset;
    uint32_t size;
    uint32_t allocatorId;
    uint32_t postLoaderId;
    uint32_t alignment;
    uint32_t rootOffset;
    cstl::Bytes referenceOffsets;
    cstl::Bytes namePointers;
};

/// The directory of a data-manager file, read and checked against the file's size.
class FileHeader {
public:
    FileHeader() = default;
    FileHeader(FileHeader const&) = delete;
    FileHeader& operator=(FileHeader const&) = delete;

    /// Blocks. False, with the reason logged, for anything but a sound file of this target's version.
    bool read(fs::async::File& file);

    std::span<SectionEntry const> sections() const { return _sections; }

private:
    friend SectionEntry;

    bool _readPayload(fs::async::File& file);
    bool _parseSections(cstl::ByteReader directory, uint32_t fileSize);
    bool _parseReferenceTable(cstl::ByteReader table, SectionEntry& section) const;

    /// A reader from the place that an internal pointer designates; a failed one when it is null or out of
    /// range.
    cstl::ByteReader _follow(uint32_t pointer) const;
    cstl::ByteReader _readerAt(uint32_t block, uint32_t offset) const;

    /// Reads a count and a pointer, and gives that many items. The pointer of an empty array is not looked
    /// at.
    cstl::Bytes _readArray(cstl::ByteReader& reader, uint32_t itemSize) const;

    cstl::ArrayPooled<std::byte> _payload;
    std::endian _byteOrder = std::endian::little;
    std::vector<SectionEntry> _sections;
};

} // namespace datamng

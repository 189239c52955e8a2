#pragma once

#include "cstl/ArrayPooled.h"
#include "fs/RelocatableBlock.h"

#include <vector>

namespace fs::async {
class File;
}

namespace datamng {

/// One section as the directory describes it. It points into its loader.
struct SectionEntry {
    uint32_t referenceCount() const {
        return static_cast<uint32_t>(referenceOffsets.size() / sizeof(uint32_t));
    }

    /// Where a reference to another file lies in the data.
    uint32_t referenceOffset(uint32_t index) const;

    /// The file that a stored reference names; null for a bad index or name.
    char const* fileName(uint32_t index) const;

    fs::RelocatableBlock directory;
    std::endian byteOrder;
    char const* name = nullptr;
    uint32_t fileOffset = 0;
    uint32_t size = 0;
    uint32_t allocatorId = 0;
    uint32_t postLoaderId = 0;
    uint32_t alignment = 1;
    uint32_t rootOffset = 0;
    cstl::Bytes referenceOffsets = {};
    cstl::Bytes namePointers = {};
};

/// The part of a loader that reads the directory of a data-manager file and checks it against the file's
/// size.
class BaseLoader {
public:
    BaseLoader() = default;
    BaseLoader(BaseLoader const&) = delete;
    BaseLoader& operator=(BaseLoader const&) = delete;

    /// Blocks. False, with the reason logged, for anything but a sound file of this target's version.
    bool readHeader(fs::async::File& file);

    std::span<SectionEntry const> sections() const { return _sections; }

private:
    fs::RelocatableBlock _directory() const { return fs::RelocatableBlock(_payload); }

    bool _readPayload(fs::async::File& file);
    bool _parseSections(cstl::ByteReader root, uint32_t fileSize);
    bool _parseReferenceTable(cstl::ByteReader table, SectionEntry& section) const;

    /// Reads a count and a pointer, and gives that many items. The pointer of an empty array is not looked
    /// at.
    cstl::Bytes _readArray(cstl::ByteReader& reader, uint32_t itemSize) const;

    cstl::ArrayPooled<std::byte> _payload;
    std::endian _byteOrder = std::endian::little;
    std::vector<SectionEntry> _sections;
};

} // namespace datamng

/*
 * Reads a file's directory with two blocking reads, a fixed preamble and then a payload of the
 * size given there, and parses the payload into section entries. Readers carry a failure along, so
 * a run of reads is checked once at its end. The entries point into _payload and hold until the
 * next readHeader().
 */
#include "datamng/BaseLoader.h"

#include "datamng/DataMng.h"
#include "datamng/FileFormat.h"
#include "fs/async/File.h"
#include "ovs/Log.h"

namespace datamng {
namespace {

constexpr char const* logChannel = "DataMng";
constexpr uint32_t wordSize = sizeof(uint32_t);

/// Far beyond what any data needs, and small enough not to waste a pool on padding.
constexpr uint32_t maxAlignment = 65536;

/// How often sections may cover their file, which they really do once at the most. Without a limit, a small
/// file could ask for any amount of memory.
constexpr uint64_t maxCoverage = 16;

uint32_t wordAt(cstl::Bytes words, uint32_t index) {
    // The index is widened before it is multiplied: in 32 bits, 0x40000000 times 4 would wrap to 0
    // and give the first word.
    return cstl::ByteReader(words).at(uint64_t{index} * wordSize).read<uint32_t>();
}

/// Null for what no path can be. Many references may name the same long text, so it isn't read to its end.
char const* readFileName(cstl::ByteReader const& reader) {
    cstl::Bytes const bytes = reader.rest();
    return cstl::ByteReader(bytes.first(std::min(bytes.size(), sizeof(fs::async::PathBuffer))))
        .readCString()
        .data();
}

// A reference must be an aligned pointer slot that lies wholly in the section. With 8-byte
// pointers and a section of 24 bytes, offsets 0, 8 and 16 pass, while 20 is misaligned and 24 runs
// past the end.
bool areFieldsInside(SectionEntry const& section) {
    // More than there is room for can't all be different.
    if (section.referenceCount() > section.size / sizeof(void*)) {
        return false;
    }
    for (uint32_t index = 0; index < section.referenceCount(); ++index) {
        uint64_t const offset = section.referenceOffset(index);
        if (offset % sizeof(void*) != 0 || offset + sizeof(void*) > section.size) {
            return false;
        }
    }
    return true;
}

} // namespace

uint32_t SectionEntry::referenceOffset(uint32_t index) const {
    return wordAt(referenceOffsets, index);
}

char const* SectionEntry::fileName(uint32_t index) const {
    // An index out of range reads as the null pointer.
    return readFileName(directory.follow(wordAt(namePointers, index)));
}

bool BaseLoader::readHeader(fs::async::File& file) {
    // The old entries point into the payload that is about to be replaced.
    _sections.clear();
    if (!_readPayload(file)) {
        OVS_LOG_FATAL(logChannel) << "Failed to read datamng file header";
        return false;
    }
    cstl::ByteReader root = _directory().root();
    auto const version = root.read<uint32_t>();
    if (version != format::version) {
        OVS_LOG_FATAL(logChannel) << "Incorrect datamng file version in file " << file.getPath() << ": "
                                  << version << ", current is " << format::version;
        return false;
    }
    root.skip(sizeof(format::marker));
    if (!_parseSections(root, file.getSize())) {
        OVS_LOG_ERROR(logChannel) << "Damaged datamng directory in file " << file.getPath();
        // Entries that were parsed before the damage was found must not stay visible through
        // sections().
        _sections.clear();
        return false;
    }
    return true;
}

bool BaseLoader::_readPayload(fs::async::File& file) {
    std::byte preamble[format::preambleSize];
    if (!file.readSync(0, sizeof(preamble), preamble)) {
        return false;
    }
    cstl::ByteReader reader(preamble);
    auto const marker = reader.read<uint32_t>();
    if (marker != format::marker && marker != cstl::byteSwapped(format::marker)) {
        OVS_LOG_FATAL(logChannel) << "Wrong datamng file format (incorrect marker)";
        return false;
    }
    // A marker that matches as read means little-endian, one that matches when swapped means
    // big-endian. The size that follows is read in that order.
    _byteOrder = marker == format::marker ? std::endian::little : std::endian::big;
    reader.setByteOrder(_byteOrder);
    auto const payloadSize = reader.read<uint32_t>();
    // Checked before memory is requested, so that a damaged size of 4 billion in a file of 1 MB
    // doesn't go to the common pool.
    if (payloadSize > file.getSize() - format::preambleSize ||
        !_payload.setCapacity(payloadSize, commonPool())) {
        return false;
    }
    _payload.resize(payloadSize);
    return file.readSync(format::preambleSize, payloadSize, _payload.data());
}

bool BaseLoader::_parseSections(cstl::ByteReader root, uint32_t fileSize) {
    cstl::ByteReader entries(_readArray(root, format::sectionEntrySize));
    uint64_t sizeSoFar = 0;
    while (!entries.atEnd()) {
        SectionEntry& section = _sections.emplace_back(SectionEntry{_directory(), _byteOrder});
        // Each read moves on by one field, so these statements must keep the order of the stored
        // layout. The last field, the pointer to the reference table, is read in the condition
        // below.
        auto const storedOffset = entries.read<uint32_t>();
        section.fileOffset =
            static_cast<uint32_t>(mem::alignUp(storedOffset, format::sectionOffsetAlignment));
        section.size = entries.read<uint32_t>();
        section.allocatorId = entries.read<uint32_t>();
        section.postLoaderId = entries.read<uint32_t>();
        section.alignment = entries.read<uint32_t>();
        section.name = readFileName(_directory().follow(entries.read<uint32_t>()));

        sizeSoFar += section.size;
        // Rounding up can wrap: if the alignment were 16, 0xFFFFFFF8 would become 0, which the
        // first comparison catches. The end is added up in 64 bits for the same reason.
        bool const isInFile =
            section.fileOffset >= storedOffset && uint64_t{section.fileOffset} + section.size <= fileSize;
        bool const isAlignable = std::has_single_bit(section.alignment) && section.alignment <= maxAlignment;
        // For a file of 1000 bytes, the sections may come to 16000 bytes in total.
        if (!section.name || !isInFile || !isAlignable || sizeSoFar > maxCoverage * fileSize ||
            !_parseReferenceTable(_directory().follow(entries.read<uint32_t>()), section)) {
            return false;
        }
    }
    // A directory without sections passes. If the section array could not be read, _readArray()
    // has marked root as failed.
    return root.ok();
}

bool BaseLoader::_parseReferenceTable(cstl::ByteReader table, SectionEntry& section) const {
    section.referenceOffsets = _readArray(table, wordSize);
    section.rootOffset = table.read<uint32_t>();
    section.namePointers = _readArray(table, wordSize);
    // An empty section is refused here, since no root offset is below a size of 0.
    return table.ok() && section.rootOffset < section.size && areFieldsInside(section);
}

cstl::Bytes BaseLoader::_readArray(cstl::ByteReader& reader, uint32_t itemSize) const {
    // In 64 bits, the product of two 32-bit numbers can't wrap to a small size that would pass.
    uint64_t const count = reader.read<uint32_t>();
    cstl::ByteReader items = _directory().follow(reader.read<uint32_t>());
    cstl::Bytes const bytes = items.readBytes(count * itemSize);
    if (count != 0 && !items.ok()) {
        // Hands the failure on to the caller's reader, whose ok() then covers the items as well.
        reader.fail();
    }
    return bytes;
}

} // namespace datamng

#include "sbf2/Tables.h"

#include "ovs/Log.h"
#include "ovs/Path.h"
#include "sbf2/Format.h"

namespace sbf2 {
namespace {

constexpr size_t maxFiles = 256;
/// Of all entries together, which may share their lists. Far more than any bundle has.
constexpr uint32_t maxReferences = 1 << 20;

bool readName(cstl::Bytes image, uint32_t offset, std::string& name) {
    cstl::ByteReader reader = cstl::ByteReader(image).at(offset);
    name = reader.readCString();
    return (reader.ok() && name.size() < ovsMaxPath) || refuseFormat("bad name");
}

bool readEntryIndices(cstl::ByteReader reader, uint16_t count, uint32_t entryCount, FILE_INFO& file) {
    for (uint16_t i = 0; i < count; ++i) {
        file.entries.push_back(reader.read<uint16_t>());
        if (!reader.ok() || file.entries.back() >= entryCount) {
            return refuseFormat("bad entry index");
        }
    }
    return true;
}

bool readDependencies(cstl::ByteReader reader, uint32_t fileCount, FILE_INFO& file) {
    std::string_view const ids = reader.readCString();
    file.dependencies.assign(ids.begin(), ids.end());
    return (reader.ok() && ids.size() < maxFiles &&
            std::ranges::all_of(file.dependencies, [&](uint8_t id) { return id < fileCount; })) ||
           refuseFormat("bad dependency");
}

bool readFileRecord(cstl::Bytes image, Header const& header, uint32_t index, FILE_INFO& file) {
    constexpr size_t runTimeBytes = 10;
    cstl::ByteReader record =
        cstl::ByteReader(image).at(header.files.offset + index * format::fileRecordSize);
    auto const nameOffset = record.read<uint32_t>();
    auto const id = record.read<uint8_t>();
    file.dependentCount = record.read<uint8_t>() >> format::dependentCountShift;
    record.skip(runTimeBytes);
    auto const entryCount = record.read<uint16_t>();
    record.skip(sizeof(uint16_t));
    auto const entriesOffset = record.read<uint32_t>();
    auto const dependenciesOffset = record.read<uint32_t>();

    return readName(image, nameOffset, file.name) &&
           ((id == index && file.name.empty() == (index == 0)) || refuseFormat("bad file record")) &&
           readEntryIndices(cstl::ByteReader(image).at(entriesOffset), entryCount, header.imports.count,
                            file) &&
           (dependenciesOffset == 0 ||
            readDependencies(cstl::ByteReader(image).at(dependenciesOffset), header.files.count, file));
}

bool readReferences(cstl::ByteReader reader, uint16_t count, uint32_t entryCount, ImportEntry& entry) {
    for (uint16_t i = 0; i < count; ++i) {
        auto const slot = reader.read<uint16_t>();
        uint16_t const index = slot & ~format::waitOnlyFlag;
        if (!reader.ok() || (index != format::noReference && index >= entryCount)) {
            return refuseFormat("bad reference");
        }
        if (index != format::noReference) {
            entry.references.push_back({index, (slot & format::waitOnlyFlag) != 0});
        }
    }
    return true;
}

/// Gives the number of reference slots.
std::optional<uint16_t> readImportHeader(cstl::ByteReader reader, ImportEntry& entry) {
    cstl::ByteReader fields = reader.readBlock(format::importHeaderSize);
    entry.dataOffset = fields.read<uint32_t>();
    entry.fileId = fields.read<uint8_t>();
    entry.state = fields.read<ImportEntry::State>();
    auto const referenceCount = fields.read<uint16_t>();
    auto const kindAndSize = fields.read<uint32_t>();
    entry.dataSize = kindAndSize >> format::loadKindBits;
    entry.loadsWithFile = kindAndSize % (1 << format::loadKindBits) == format::loadWithFile;

    bool const isGood =
        fields.ok() && entry.state != ImportEntry::Imported && entry.state <= ImportEntry::Cancelled;
    return isGood ? std::optional(referenceCount) : std::nullopt;
}

bool readImportEntry(cstl::Bytes image, Header const& header, uint32_t index, uint32_t& referencesLeft,
                     ImportEntry& entry) {
    cstl::ByteReader record =
        cstl::ByteReader(image).at(header.imports.offset + index * format::importEntrySize);
    auto const headerOffset = record.read<uint32_t>();
    entry.version = record.read<uint32_t>();
    auto const referencesOffset = record.read<uint32_t>();
    if (!readName(image, record.read<uint32_t>(), entry.typeName)) {
        return false;
    }
    std::optional<uint16_t> const referenceCount =
        readImportHeader(cstl::ByteReader(image).at(headerOffset), entry);
    if (!referenceCount || (*referenceCount != 0 && referencesOffset == 0)) {
        return refuseFormat("bad import header");
    }
    if (*referenceCount > referencesLeft) {
        return refuseFormat("too many references");
    }
    referencesLeft -= *referenceCount;
    if (entry.fileId >= header.files.count || entry.fileId == noFile) {
        OVS_LOG_ERROR(logChannel) << "Importer " << entry.typeName.c_str() << " (sbfIndex " << index
                                  << ") has wrong reference to fileID " << int{entry.fileId};
        return false;
    }
    return readReferences(cstl::ByteReader(image).at(referencesOffset), *referenceCount, header.imports.count,
                          entry);
}

bool readFileTable(cstl::Bytes image, Header const& header, Tables& tables) {
    if (header.files.count > maxFiles) {
        return refuseFormat("too many files");
    }
    tables.files = std::vector<FILE_INFO>(header.files.count);
    for (uint32_t i = 0; i < header.files.count; ++i) {
        if (!readFileRecord(image, header, i, tables.files[i])) {
            return false;
        }
    }
    return true;
}

bool readImportTable(cstl::Bytes image, Header const& header, Tables& tables) {
    bool hasPrimary = false;
    uint32_t referencesLeft = maxReferences;
    tables.firstHandle = header.imports.offset;
    tables.entries.resize(header.imports.count);
    for (uint32_t i = 0; i < header.imports.count; ++i) {
        if (!readImportEntry(image, header, i, referencesLeft, tables.entries[i])) {
            return false;
        }
        if (!tables.entries[i].typeName.empty()) {
            continue;
        }
        if (std::exchange(hasPrimary, true)) {
            OVS_LOG_ERROR(logChannel) << "Primary section found more than 1 time: file is corrupted";
            return false;
        }
        tables.primaryEntry = i;
    }
    if (!hasPrimary) {
        OVS_LOG_ERROR(logChannel) << "Primary section not found in file: file is corrupted";
    }
    return hasPrimary;
}

/// Importers build in place, so one would destroy the other's objects.
bool holdsOwnSeparateContents(Tables const& tables, size_t fileId) {
    std::vector<std::pair<uint32_t, uint32_t>> contents;
    for (uint16_t const index : tables.files[fileId].entries) {
        ImportEntry const& entry = tables.entries[index];
        if (entry.fileId != fileId) {
            return refuseFormat("a file lists an entry of another");
        }
        if (entry.dataSize != 0 && !entry.typeName.empty()) {
            contents.emplace_back(entry.dataOffset, entry.dataSize);
        }
    }
    std::ranges::sort(contents);
    auto const overlaps = [](auto const& left, auto const& right) {
        return right.first - left.first < left.second;
    };
    return std::ranges::adjacent_find(contents, overlaps) == contents.end() ||
           refuseFormat("contents overlap");
}

} // namespace

std::optional<Tables> Tables::read(cstl::Bytes image, Header const& header) {
    Tables tables;
    bool isGood = readFileTable(image, header, tables) && readImportTable(image, header, tables);
    for (size_t id = 0; isGood && id < tables.files.size(); ++id) {
        isGood = holdsOwnSeparateContents(tables, id);
    }
    return isGood ? std::optional(std::move(tables)) : std::nullopt;
}

bool Tables::contentsFit(FILE_INFO const& file) const {
    auto const fits = [&](uint16_t index) {
        return uint64_t{entries[index].dataOffset} + entries[index].dataSize <= file.image->bytes().size();
    };
    return std::ranges::all_of(file.entries, fits) || refuseFormat("content lies outside its file");
}

EntryHandle Tables::handleOf(ImportEntry const& entry) const {
    return firstHandle + static_cast<uint32_t>(&entry - entries.data()) * format::importEntrySize;
}

ImportEntry* Tables::find(EntryHandle handle) {
    uint32_t const distance = handle - firstHandle;
    uint32_t const index = distance / format::importEntrySize;
    bool const isEntry =
        handle >= firstHandle && distance % format::importEntrySize == 0 && index < entries.size();
    return isEntry ? &entries[index] : nullptr;
}

} // namespace sbf2

/*
 * Collects files and entries and lays them out as a resource bundle. The primary file, with id 0,
 * carries the tables that describe the whole bundle as well as its own contents, while every other
 * file holds contents alone. `_appendContents` lays out both kinds, so the offsets in the tables
 * match the files that are written separately. Files must be added before the entries that lie in
 * them, and ids and indices are simply positions in the vectors.
 */
#include "tools/builder/sbf/SbfBuilder.h"

#include "cstl/ByteWriter.h"
#include "sbf2/Format.h"
#include "sbf2/Status.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/Image.h"

#include <filesystem>

namespace builder {
namespace {

namespace format = sbf2::format;

/// The most that any image type asks for.
constexpr uint32_t contentAlignment = 16;
// The count is stored shifted within a single byte of the file record, which leaves it little
// room.
constexpr uint32_t maxDependents = 15;

} // namespace

/// Lays the primary file out: the chunks, with their tables left blank, then the contents and whatever the
/// tables lead to.
class SbfBuilder::PrimaryWriter {
public:
    explicit PrimaryWriter(SbfBuilder const& bundle) : _bundle(bundle) {}

    // Tables get their space first and their values last, because the offsets they hold are known
    // only once the contents are laid out. The result is moved out at the end, so a writer serves
    // for one call.
    Bytes write() {
        _writeChunks();
        std::vector<std::vector<uint32_t>> contentOffsets;
        for (size_t id = 0; id < _bundle._files.size(); ++id) {
            // Other files are laid out into a buffer that is thrown away, just to learn their
            // offsets.
            Bytes otherFile;
            contentOffsets.push_back(
                _bundle._appendContents(static_cast<uint8_t>(id), id == 0 ? _bytes : otherFile));
        }
        for (size_t id = 0; id < _bundle._files.size(); ++id) {
            _writeFileRecord(static_cast<uint8_t>(id));
        }
        for (size_t index = 0; index < _bundle._entries.size(); ++index) {
            _writeEntry(index, contentOffsets[_bundle._entries[index].file][index]);
        }
        return std::move(_bytes);
    }

private:
    void _writeChunks() {
        cstl::ByteWriter writer(_bytes);
        // The size stays zero until the chunks inside are written. The patch below then covers
        // everything from the version to the end of the import table, but not the contents that
        // follow.
        writer.write(format::FileChunk).write<uint32_t>(0);
        size_t const bodyStart = writer.position();
        writer.write(format::version);
        // Counts the closing zero, but not the padding that `align` adds.
        writer.write(format::TargetChunk).write<uint32_t>(std::strlen(format::target) + 1);
        writer.writeCString(format::target).align(format::numberAlignment);
        writer.write(format::FileIdChunk).write<uint32_t>(sizeof(uint32_t)).write<uint32_t>(0);
        _fileTable =
            _writeTable(writer, format::FileTableChunk, _bundle._files.size(), format::fileRecordSize);
        _importTable =
            _writeTable(writer, format::ImportTableChunk, _bundle._entries.size(), format::importEntrySize);
        writer.patch<uint32_t>(bodyStart - sizeof(uint32_t), writer.position() - bodyStart);
    }

    // Gives the position of the first record, for filling in later. The chunk's size includes the
    // word for the count: two records of 16 bytes make 4 + 2 * 16 = 36.
    static size_t _writeTable(cstl::ByteWriter& writer, format::ChunkId id, size_t count, size_t recordSize) {
        writer.write(id).write<uint32_t>(sizeof(uint32_t) + count * recordSize).write<uint32_t>(count);
        size_t const start = writer.position();
        writer.writeZeros(count * recordSize);
        return start;
    }

    /// Gives the offset of the values, which a zero follows.
    template <class Values>
    uint32_t _append(Values const& values) {
        cstl::ByteWriter writer(_bytes);
        auto const offset = static_cast<uint32_t>(writer.align(format::numberAlignment).position());
        writer.writeBytes(std::as_bytes(std::span(values))).writeZeros(1);
        return offset;
    }

    void _writeFileRecord(uint8_t id) {
        constexpr size_t runTimeBytes = 10;
        File const& file = _bundle._files[id];
        std::vector<uint16_t> entries;
        // Starts at 1 because entry 0 only carries the references made by `require`.
        for (size_t index = 1; index < _bundle._entries.size(); ++index) {
            if (_bundle._entries[index].file == id) {
                entries.push_back(static_cast<uint16_t>(index));
            }
        }
        uint32_t dependents = 0;
        // Counts how often the other lists name this file. If files 1 and 2 both depend on file 3,
        // its count is 2.
        for (File const& other : _bundle._files) {
            dependents += std::ranges::count(other.dependencies, id);
        }
        if (dependents > maxDependents) {
            fail("too many files depend on " + file.name);
        }
        uint32_t const nameOffset = _append(file.name);
        uint32_t const entriesOffset = _append(entries);
        // Zero can mean that there are none, since the chunks take up the start of the file and no
        // appended list can lie there.
        uint32_t const dependenciesOffset = file.dependencies.empty() ? 0 : _append(file.dependencies);

        // Made only after the last `_append`, because growing `_bytes` may move it and leave a
        // pointer into it dangling.
        cstl::ByteWriter record(&_bytes[_fileTable + id * format::fileRecordSize], format::fileRecordSize);
        record.write(nameOffset).write(id).write<uint8_t>(dependents << format::dependentCountShift);
        record.writeZeros(runTimeBytes).write<uint16_t>(entries.size()).write<uint16_t>(0);
        record.write(entriesOffset).write(dependenciesOffset);
    }

    void _writeEntry(size_t index, uint32_t contentOffset) {
        Entry const& entry = _bundle._entries[index];
        uint32_t const kind = entry.loadsWithFile ? format::loadWithFile : 0;
        Bytes header;
        cstl::ByteWriter fields(header);
        fields.write(contentOffset)
            .write(entry.file)
            .write<uint8_t>(0)
            .write<uint16_t>(entry.references.size());
        // The size and the load kind share one word, with the kind in the low bits, so the size
        // has to fit in the bits that remain.
        fields.write<uint32_t>(_bundle._contents[index].size() << format::loadKindBits | kind)
            .write<uint32_t>(0);

        uint32_t const headerOffset = _append(header);
        uint32_t const referencesOffset = entry.references.empty() ? 0 : _append(entry.references);
        uint32_t const nameOffset = _append(entry.typeName);
        // As with the file records, this pointer is taken after all appends.
        cstl::ByteWriter record(&_bytes[_importTable + index * format::importEntrySize],
                                format::importEntrySize);
        record.write(headerOffset).write(entry.version).write(referencesOffset).write(nameOffset);
    }

    SbfBuilder const& _bundle;
    Bytes _bytes;
    size_t _fileTable = 0;
    size_t _importTable = 0;
};

SbfBuilder::SbfBuilder(std::string primaryPath) : _primaryPath(std::move(primaryPath)) {
    // File 0 stands for the primary file and needs no name, as `path` answers for it separately.
    // It must come first, because `addEntry` refuses an entry whose file is unknown.
    addFile("");
    // Takes index 0, so that real entries count from 1 and `require` has a place for its
    // references.
    addEntry({.typeName = "", .loadsWithFile = false});
}

uint8_t SbfBuilder::addFile(std::string name, std::vector<uint8_t> dependencies) {
    // The new id would equal the value that marks no file, so the list ends just before it.
    if (_files.size() == sbf2::noFile) {
        fail("too many files in " + _primaryPath);
    }
    _files.push_back({std::move(name), std::move(dependencies)});
    return static_cast<uint8_t>(_files.size() - 1);
}

uint16_t SbfBuilder::addEntry(Entry entry, std::span<std::byte const> content) {
    // The index kept for "no reference" is never given to an entry.
    if (entry.file >= _files.size() || _entries.size() == format::noReference) {
        fail("an entry has no place in " + _primaryPath);
    }
    // Both vectors grow together, as an entry finds its content by having the same index.
    _entries.push_back(std::move(entry));
    _contents.emplace_back(content.begin(), content.end());
    return static_cast<uint16_t>(_entries.size() - 1);
}

uint16_t SbfBuilder::addEntry(Entry entry, Image const& image) {
    Bytes content;
    // Contents are placed at multiples of 16, so an image that asks for more could not be loaded
    // where it lies.
    if (image.appendInPlace(content) > contentAlignment) {
        fail("an image in " + _primaryPath + " needs too strict an alignment");
    }
    return addEntry(std::move(entry), content);
}

Bytes SbfBuilder::image(uint8_t file) const {
    if (file == 0) {
        return PrimaryWriter(*this).write();
    }
    Bytes bytes;
    // The offsets aren't needed here, since the primary file works them out again in the same way.
    _appendContents(file, bytes);
    // A section can't be empty.
    bytes.resize(std::max<size_t>(bytes.size(), 1));
    return bytes;
}

Bytes SbfBuilder::wrap(std::string const& path, std::span<std::byte const> image) {
    DataFile file;
    // Offsets count from the start of the image, so the image itself must be aligned for its
    // contents to be.
    file.addPlain(path, image, contentAlignment);
    return file.write();
}

std::string SbfBuilder::path(uint8_t file) const {
    std::filesystem::path const folder = std::filesystem::path(_primaryPath).parent_path();
    // Names are relative to the primary file's folder: beside "/maps/arena.sbf", "walls.sbf"
    // becomes "/maps/walls.sbf" and "../shared/walls.sbf" becomes "/shared/walls.sbf".
    return file == 0 ? _primaryPath : (folder / _files[file].name).lexically_normal().string();
}

void SbfBuilder::writeTo(std::string const& dataFolder) const {
    for (size_t id = 0; id < _files.size(); ++id) {
        auto const file = static_cast<uint8_t>(id);
        writeFile(dataFolder + "/" + path(file), wrap(path(file), image(file)));
    }
}

std::vector<uint32_t> SbfBuilder::_appendContents(uint8_t file, Bytes& bytes) const {
    // Has a slot for every entry of the bundle, and those that lie in other files stay zero.
    std::vector<uint32_t> offsets(_entries.size());
    cstl::ByteWriter writer(bytes);
    for (size_t index = 0; index < _entries.size(); ++index) {
        if (_entries[index].file == file) {
            // In an empty buffer, a content of 20 bytes at offset 0 puts the next one at 32.
            offsets[index] = static_cast<uint32_t>(writer.align(contentAlignment).position());
            writer.writeBytes(_contents[index]);
        }
    }
    return offsets;
}

} // namespace builder

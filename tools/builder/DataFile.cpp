/*
 * Packs named sections into one data file: a preamble, a directory with names, reference tables
 * and section entries, and then the contents. The add methods collect sections, and write lays
 * them all out in a single pass. Values that aren't known yet are written as zeros and patched
 * later. Pointers inside the directory count from its start, while data offsets count from the
 * start of the file.
 */
#include "tools/builder/DataFile.h"

#include "cstl/ByteWriter.h"
#include "datamng/FileFormat.h"
#include "fs/RelocatableBlock.h"
#include "tools/builder/Image.h"

namespace builder {
namespace {

namespace format = datamng::format;

constexpr uint32_t wordSize = sizeof(uint32_t);

/// The payload has a single section, which follows its one-entry offset table and starts with the directory.
constexpr uint32_t blockStart = format::preambleSize + wordSize;

/// The internal pointer to what `writer` writes next.
uint32_t pointerTo(cstl::ByteWriter const& writer) {
    size_t const offset = writer.position() - blockStart;
    // Checked as a size_t, before the cast below could cut a large offset short.
    if (offset >= fs::RelocatableBlock::maxSectionSize) {
        fail("the directory of a file is too large");
    }
    return static_cast<uint32_t>(offset);
}

uint32_t writeName(cstl::ByteWriter& writer, std::string const& name) {
    uint32_t const pointer = pointerTo(writer);
    // The padding lets the words that follow a name start on a word boundary.
    writer.writeCString(name).align(wordSize);
    return pointer;
}

uint32_t writeWords(cstl::ByteWriter& writer, std::vector<uint32_t> const& words) {
    // An empty list gets 0, which no real list can have: offset 0 is the directory's first word,
    // the version.
    uint32_t const pointer = words.empty() ? 0 : pointerTo(writer);
    for (uint32_t const word : words) {
        writer.write(word);
    }
    return pointer;
}

/// Writes the table and gives the pointer to it. Each reference in `contents` becomes the index of its name.
uint32_t writeReferenceTable(cstl::ByteWriter& writer, ImageBytes& contents) {
    std::map<std::string, uint32_t> nameIndices;
    std::vector<uint32_t> names;
    std::vector<uint32_t> offsets;
    for (auto const& [fileName, position] : contents.references) {
        // A known name keeps its first index: references to b, a and b get 0, 1 and 0, and b and a
        // are written once each.
        auto const [entry, isNew] = nameIndices.emplace(fileName, names.size());
        if (isNew) {
            names.push_back(writeName(writer, fileName));
        }
        offsets.push_back(position);
        cstl::ByteWriter(contents.bytes).patch(position, entry->second);
    }
    // The lists wait until the loop is done, because it writes names, and those would otherwise
    // land between the words of a list.
    uint32_t const offsetsPointer = writeWords(writer, offsets);
    uint32_t const namesPointer = writeWords(writer, names);
    return writeWords(writer, {uint32_t(offsets.size()), offsetsPointer, contents.rootOffset,
                               uint32_t(names.size()), namesPointer});
}

} // namespace

// The reference holds only until the next section is added, since the vector may then move its
// elements.
DataFile::Section& DataFile::addImage(std::string name, Image const& image) {
    ImageBytes contents = image.write();
    contents.alignment = std::max<uint32_t>(contents.alignment, datacompile::format::headerAlignment);
    return _sections.emplace_back(
        Section{std::move(name), std::move(contents), format::datacompilePostLoader});
}

DataFile::Section& DataFile::addPlain(std::string name, std::span<std::byte const> bytes,
                                      uint32_t alignment) {
    ImageBytes contents{Bytes(bytes.begin(), bytes.end()), alignment, 0, {}};
    return _sections.emplace_back(Section{std::move(name), std::move(contents), format::noPostLoader});
}

Bytes DataFile::write() const {
    // Works on a copy, because the reference tables patch name indices into the contents; the
    // collected sections stay as they were.
    std::vector<Section> sections = _sections;
    Bytes file;
    cstl::ByteWriter writer(file);
    writer.write(format::marker).writeZeros(wordSize).write(blockStart - format::preambleSize);
    writer.write(format::version).write(format::marker).write(static_cast<uint32_t>(sections.size()));
    size_t const entriesPointerPosition = writer.position();
    writer.writeZeros(wordSize);

    std::vector<std::pair<uint32_t, uint32_t>> namesAndTables;
    for (Section& section : sections) {
        uint32_t const name = writeName(writer, section.name);
        namesAndTables.emplace_back(name, writeReferenceTable(writer, section.contents));
    }

    writer.patch(entriesPointerPosition, pointerTo(writer));
    // The data follows the entries, whose total size is known before the first of them is written.
    auto dataOffset = static_cast<uint32_t>(writer.position() + sections.size() * format::sectionEntrySize);
    writer.patch(wordSize, dataOffset - format::preambleSize);
    for (size_t index = 0; index < sections.size(); ++index) {
        Section const& section = sections[index];
        auto const size = static_cast<uint32_t>(section.contents.bytes.size());
        // The seven values of an entry must take up exactly sectionEntrySize bytes, or the data
        // offsets reckoned above would be wrong.
        writer.write(dataOffset).write(size).write(section.allocatorId).write(section.postLoaderId);
        writer.write(section.contents.alignment)
            .write(namesAndTables[index].first)
            .write(namesAndTables[index].second);
        // Has to round up as the writer does below, for the entries come before the data they
        // point to. With an alignment of 16, an offset of 96 and a size of 10 would give 112.
        dataOffset = static_cast<uint32_t>(mem::alignUp(dataOffset + size, format::sectionOffsetAlignment));
    }
    for (Section const& section : sections) {
        writer.align(format::sectionOffsetAlignment).writeBytes(section.contents.bytes);
    }
    return file;
}

Bytes dataFile(std::string name, Image const& image) {
    DataFile file;
    file.addImage(std::move(name), image);
    return file.write();
}

} // namespace builder

#pragma once

#include "tools/builder/Output.h"

#include <cstdint>

namespace builder {

class Image;

/// A resource bundle under construction: a primary file, and the files that it lists.
///
///     builder::SbfBuilder bundle("/maps/arena.sbf");
///     uint8_t const walls = bundle.addFile("walls.sbf");
///     uint16_t const brick =
///         bundle.addEntry({.typeName = "TexItem", .version = version, .file = walls}, image);
///     bundle.addEntry({.typeName = "Floor", .references = {brick}}, floorBytes);
///     bundle.writeTo(dataFolder);
class SbfBuilder {
public:
    struct Entry {
        std::string typeName = {};
        uint32_t version = 0;
        /// The file that holds the content.
        uint8_t file = 0;
        /// Otherwise it is imported only when another entry refers to it.
        bool loadsWithFile = true;
        /// Slots as they are stored: entry indices, perhaps with `sbf2::format::waitOnlyFlag`.
        std::vector<uint16_t> references = {};
    };

    /// The path under which the game finds the primary file.
    explicit SbfBuilder(std::string primaryPath);

    /// Gives the file's id. Unloading the last file that names one of the `dependencies` unloads that too.
    uint8_t addFile(std::string name, std::vector<uint8_t> dependencies = {});

    /// Both give the entry's index, from 1 on. An image is stored for `loadInPlace`.
    uint16_t addEntry(Entry entry, std::span<std::byte const> content = {});
    uint16_t addEntry(Entry entry, Image const& image);

    /// Has an entry loaded with the primary file.
    void require(uint16_t entry) { _entries.front().references.push_back(entry); }

    /// The bytes that the loader sees of a file.
    Bytes image(uint8_t file) const;
    /// The data-manager file that holds such bytes.
    static Bytes wrap(std::string const& path, std::span<std::byte const> image);
    std::string path(uint8_t file) const;

    void writeTo(std::string const& dataFolder) const;

private:
    struct File {
        std::string name;
        std::vector<uint8_t> dependencies;
    };

    class PrimaryWriter;

    /// Gives the offset of each of the file's contents, by entry index.
    std::vector<uint32_t> _appendContents(uint8_t file, Bytes& bytes) const;

    std::string _primaryPath;
    std::vector<File> _files;
    std::vector<Entry> _entries;
    std::vector<Bytes> _contents;
};

} // namespace builder

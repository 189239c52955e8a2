/*
 * Collects files in a tree of names and lays that tree out as one archive: a header, a file table
 * under a keystream, and the pieces of the files. `build` hands the tree to a new `Writer`, which
 * walks it recursively, putting records, names and piece entries in `_section` and packed contents
 * in `_data`. Both only grow during the walk, so a position once given out stays correct. The
 * parts are joined at the end, when their sizes are known.
 */
#include "tools/builder/archive/GameArchive.h"

#include "cstl/ByteWriter.h"
#include "cstl/Unaligned.h"
#include "fs/RelocatableBlock.h"
#include "fs/async/gamearchive/Format.h"
#include "tools/builder/Output.h"
#include "tools/builder/archive/Packers.h"

#include <ranges>

namespace builder {

using namespace fs::async::gamearchive;

/// Lays out one archive. Its table has a single section, so a pointer is just an offset into that.
class GameArchive::Writer {
public:
    Writer(uint32_t pieceSize, uint32_t blockSize) : _pieceSize(pieceSize) { _header.blockSize = blockSize; }

    std::vector<std::byte> write(Node const& root);

private:
    void _writeRecord(uint32_t at, uint32_t name, Node const& node);
    std::vector<PieceEntry> _storePieces(Node const& file);
    uint32_t _appendSteps(std::vector<Scramble> const& scrambles);
    /// Adds to the section, and answers the pointer.
    uint32_t _append(cstl::Bytes bytes);

    uint32_t _pieceSize;
    Header _header;
    std::vector<std::byte> _section;
    std::vector<std::byte> _data;
};

std::vector<std::byte> GameArchive::Writer::write(Node const& root) {
    // The root record takes offset 0, so nothing appended later can have the pointer 0. That
    // leaves 0 free to mean none.
    _section.resize(sizeof(Record));
    _writeRecord(0, 0, root);
    if (_section.size() > fs::RelocatableBlock::maxSectionSize) {
        fail("the archive's file table is too large");
    }

    std::vector<std::byte> table;
    // The first word is 4, its own size, and the section follows it. Pointers count from the
    // section, not from this word.
    cstl::ByteWriter(table).write<uint32_t>(sizeof(uint32_t)).writeBytes(_section);
    applyTableKeystream(table);
    _header.tableSize = static_cast<uint32_t>(table.size());

    std::vector<std::byte> archive(sizeof(Header));
    cstl::ByteWriter writer(archive);
    // The header goes in last because this position is known only after the table has been written
    // and padded. Piece positions count from here.
    _header.dataBase = static_cast<uint32_t>(writer.writeBytes(table).align(_header.blockSize).position());
    writer.writeBytes(_data);
    cstl::storeUnaligned(archive.data(), _header);
    return archive;
}

// Needs room for a record at `at` already. The record is filled in a local and stored last, since
// the appends may move the section's memory; an offset survives that, a pointer would not.
void GameArchive::Writer::_writeRecord(uint32_t at, uint32_t name, Node const& node) {
    Record record = {};
    record.name = name;
    if (node.isFile) {
        std::vector<PieceEntry> const entries = _storePieces(node);
        record.entryCount = static_cast<uint32_t>(entries.size());
        record.entries = _append(std::as_bytes(std::span(entries)));
        record.scrambleSteps = _appendSteps(node.encoding.scrambles);
    }
    if (!node.children.empty()) {
        record.childCount = static_cast<uint32_t>(node.children.size());
        // Reserves the children's records side by side before descending, because their names and
        // own children are appended in between.
        record.children = _append(std::vector<std::byte>(record.childCount * sizeof(Record)));
        uint32_t childAt = record.children;
        for (auto const& [childName, child] : node.children) {
            _writeRecord(childAt, _append(cstl::asBytes(childName.c_str(), childName.size() + 1)), child);
            childAt += sizeof(Record);
        }
    }
    cstl::storeUnaligned(&_section[at], record);
}

std::vector<PieceEntry> GameArchive::Writer::_storePieces(Node const& file) {
    std::vector<PieceEntry> entries;
    auto const size = static_cast<uint32_t>(file.contents.size());
    for (uint32_t offset = 0; offset < size; offset += _pieceSize) {
        uint32_t const length = std::min(_pieceSize, size - offset);
        std::vector<uint8_t> stored =
            pack(file.encoding.packing, std::span(file.contents).subspan(offset, length));
        // The list is in the order of undoing, so scrambling runs through it backwards. It uses
        // the decryptors themselves, so a method has to be its own inverse.
        for (Scramble const& scramble : std::views::reverse(file.encoding.scrambles)) {
            std::vector<uint8_t> const key(scramble.key.begin(), scramble.key.end());
            decryptors[scramble.method](stored, key);
        }

        auto const storedSize = static_cast<uint32_t>(stored.size());
        // The packing sits above the size in one word, so the stored size must fit in `sizeBits`
        // bits.
        entries.push_back({storedSize | file.encoding.packing << PieceEntry::sizeBits, offset,
                           static_cast<uint32_t>(_data.size())});
        cstl::ByteWriter(_data).writeBytes(stored.data(), storedSize).align(_header.blockSize);
        _header.maxUnpackedPiece = std::max(_header.maxUnpackedPiece, length);
        _header.maxStoredPiece = std::max(_header.maxStoredPiece, storedSize);
    }
    // Closes the list with the file's size, so a piece's unpacked length is the next offset minus
    // its own. With pieces of 65536, a file of 150000 bytes has three, the last of 150000 - 131072
    // = 18928, and four entries. An empty file has just this one.
    entries.push_back({0, size, 0});
    return entries;
}

// Builds the chain from its end, as a step needs the pointer of the next. For steps A and B, B is
// written first with next 0, then A pointing to B, and A is returned. No scrambles give 0.
uint32_t GameArchive::Writer::_appendSteps(std::vector<Scramble> const& scrambles) {
    uint32_t next = 0;
    for (Scramble const& scramble : std::views::reverse(scrambles)) {
        ScrambleStep step = {};
        step.next = next;
        step.method = scramble.method;
        step.keyLength = static_cast<uint16_t>(scramble.key.size());
        step.key = scramble.key.empty() ? 0 : _append(cstl::asBytes(scramble.key));
        next = _append(cstl::asBytes(&step, sizeof(step)));
    }
    return next;
}

uint32_t GameArchive::Writer::_append(cstl::Bytes bytes) {
    auto const pointer = static_cast<uint32_t>(_section.size());
    // Padding keeps the next pointer a multiple of 4: a name of 5 bytes takes up 8.
    cstl::ByteWriter(_section).writeBytes(bytes).align(sizeof(uint32_t));
    return pointer;
}

void GameArchive::add(std::string_view path, cstl::Bytes contents, Encoding const& encoding) {
    Node* node = &_root;
    for (auto const name : std::views::split(path, '/')) {
        // Creates the folders that are missing on the way. Adding the same path again replaces its
        // contents and encoding.
        node = &node->children[std::string(name.begin(), name.end())];
    }
    std::string_view const bytes = cstl::asText(contents);
    node->isFile = true;
    node->contents.assign(bytes.begin(), bytes.end());
    node->encoding = encoding;
}

std::vector<std::byte> GameArchive::build() const {
    return Writer(_pieceSize, _blockSize).write(_root);
}

} // namespace builder

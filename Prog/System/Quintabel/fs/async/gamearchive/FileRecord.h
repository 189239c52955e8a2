#pragma once

#include "fs/async/NameTree.h"
#include "fs/async/gamearchive/Format.h"

namespace fs::async::gamearchive {

/// A stretch of a file that is stored and unpacked as a whole.
struct Piece : PieceEntry {
    uint32_t length() const { return fileEnd - fileOffset; }

    uint32_t fileEnd;
};

/// What an archive's table says about one file: a view, which lasts as long as the table.
/// Apart from `isOpenable` and `isSound` it may be asked only when both hold.
class FileRecord {
public:
    static constexpr NameTree::Layout layout{sizeof(Record), offsetof(Record, childCount)};

    FileRecord(NameTree const& table, NameTree::Node const& node);

    /// False for a folder, and for a file that the archive lists but does not hold.
    bool isOpenable() const;
    /// Whether the pieces and scramble steps lie inside the table and obey the format and the header.
    bool isSound(Header const& header) const;

    bool operator==(FileRecord const& other) const { return _node == other._node; }

    uint32_t size() const { return _entry(pieceCount()).fileOffset; }
    uint32_t pieceCount() const { return _record.entryCount - 1; }
    Piece piece(uint32_t index) const { return {_entry(index), _entry(index + 1).fileOffset}; }
    /// The piece that holds the byte at `offset`, which lies inside the file.
    Piece pieceAt(uint32_t offset) const;

    /// Unscrambles `stored` in place and unpacks it. False when it does not give exactly the bytes of `out`.
    bool decode(Piece const& piece, std::span<uint8_t> stored, std::span<uint8_t> out) const;

private:
    PieceEntry _entry(uint32_t index) const;
    /// Calls `visit(method, key)` for each step in order; false when the list is damaged.
    template <class Visitor>
    bool _forEachStep(Visitor visit) const;

    NameTree const* _table;
    NameTree::Node const* _node;
    Record _record;
    /// Empty when they lie outside the table.
    cstl::Bytes _entries;
};

} // namespace fs::async::gamearchive

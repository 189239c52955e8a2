/*
 * Reads one file's entry list and scramble steps out of the archive's table, checks them, and
 * turns stored pieces into file bytes. An entry holds no end of its own: a piece ends where the
 * next entry begins, so the list needs a closing entry, whose file offset is the file's size. The
 * check walks the scramble steps with a visitor that does nothing, and decoding walks them again
 * with one that unscrambles.
 */
#include "fs/async/gamearchive/FileRecord.h"

#include "cstl/Unaligned.h"
#include "fs/async/gamearchive/Codecs.h"

#include <ranges>

namespace fs::async::gamearchive {
namespace {

/// Each is another pass over every piece. Real files have a few; a list with more may even be a cycle.
constexpr int maxSteps = 100;

} // namespace

FileRecord::FileRecord(NameTree const& table, NameTree::Node const& node)
    : _table(&table),
      _node(&node),
      _record(cstl::loadUnaligned<Record>(node.record)),
      _entries(table.resolve(_record.entries, uint64_t{_record.entryCount} * sizeof(PieceEntry))
                   .value_or(cstl::Bytes())) {}

template <class Visitor>
bool FileRecord::_forEachStep(Visitor visit) const {
    int stepsLeft = maxSteps;
    for (uint32_t pointer = _record.scrambleSteps; pointer != 0; --stepsLeft) {
        auto const stored = _table->resolve(pointer, sizeof(ScrambleStep));
        // A list of exactly 100 steps passes; a 101st finds the counter at 0 and fails the whole
        // list.
        if (!stored || stepsLeft == 0) {
            return false;
        }
        auto const step = cstl::loadUnaligned<ScrambleStep>(stored->data());
        cstl::Bytes const key = _table->resolve(step.key, step.keyLength).value_or(cstl::Bytes());
        if (step.method >= decryptors.size() || (step.method == XorKey && key.empty())) {
            return false;
        }
        visit(step.method, std::span(reinterpret_cast<uint8_t const*>(key.data()), key.size()));
        pointer = step.next;
    }
    return true;
}

bool FileRecord::isOpenable() const {
    // The entries are tested first, because `size` reads the closing entry, which an empty list
    // does not have.
    return !_entries.empty() && size() != PieceEntry::unavailable;
}

bool FileRecord::isSound(Header const& header) const {
    if (!isOpenable()) {
        return _record.entryCount == 0 || !_entries.empty();
    }
    for (uint32_t i = 0; i < pieceCount(); ++i) {
        Piece const piece = this->piece(i);
        // The order of the ends is tested first, since `length` is an unsigned difference and
        // would wrap for a piece that ends before it starts.
        if (piece.fileEnd < piece.fileOffset || piece.length() > header.maxUnpackedPiece ||
            piece.storedSize() > header.maxStoredPiece || piece.unpacker() >= unpackers.size()) {
            return false;
        }
    }
    return _entry(0).fileOffset == 0 && _forEachStep([](uint16_t, std::span<uint8_t const>) {});
}

// Piece ends never fall in a sound file, so a binary search finds the first one beyond `offset`.
// With ends 100, 100 and 250, offset 100 gives the third piece, and the empty second one is passed
// over.
Piece FileRecord::pieceAt(uint32_t offset) const {
    auto const indices = std::views::iota(0u, pieceCount());
    return piece(
        *std::ranges::partition_point(indices, [&](uint32_t i) { return piece(i).fileEnd <= offset; }));
}

bool FileRecord::decode(Piece const& piece, std::span<uint8_t> stored, std::span<uint8_t> out) const {
    _forEachStep([&](uint16_t method, std::span<uint8_t const> key) { decryptors[method](stored, key); });
    return unpackers[piece.unpacker()](out, stored);
}

PieceEntry FileRecord::_entry(uint32_t index) const {
    return cstl::loadUnaligned<PieceEntry>(_entries.data() + index * sizeof(PieceEntry));
}

} // namespace fs::async::gamearchive

#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

// The records of a game archive as they are stored, little-endian; docs/formats.md explains them.
namespace fs::async::gamearchive {

inline constexpr uint32_t archiveSignature = 'q' | 'z' << 8 | 'G' << 16 | 'A' << 24;
inline constexpr uint16_t archiveVersion = 5;

struct Header {
    uint32_t signature = archiveSignature;
    uint16_t version = archiveVersion;
    uint8_t unused[10] = {};
    uint32_t maxUnpackedPiece = 0;
    uint32_t blockSize = 0;
    uint32_t tableSize = 0;
    uint32_t dataBase = 0;
    uint32_t maxStoredPiece = 0;
};

/// A folder or a file. Name, children, entries and steps are pointers inside the file table.
struct Record {
    uint32_t name;
    uint32_t childCount;
    uint32_t children;
    uint32_t entryCount; ///< one more than the pieces; 0 for a folder
    uint32_t entries;
    uint32_t scrambleSteps;
};

struct PieceEntry {
    static constexpr int sizeBits = 28;
    /// As the file offset of a list's closing entry: the file cannot be opened.
    static constexpr uint32_t unavailable = 0xFFFFFFFF;

    uint32_t storedSize() const { return sizeAndUnpacker & ((1u << sizeBits) - 1); }
    uint32_t unpacker() const { return sizeAndUnpacker >> sizeBits; }

    uint32_t sizeAndUnpacker;
    uint32_t fileOffset;
    uint32_t storedOffset; ///< from `Header::dataBase`
};

struct ScrambleStep {
    uint32_t next;
    uint16_t keyLength;
    uint16_t unused0;
    uint32_t key;
    uint16_t method;
    uint16_t unused1;
};

static_assert(sizeof(Header) == 36 && sizeof(Record) == 24 && sizeof(PieceEntry) == 12 &&
              sizeof(ScrambleStep) == 16);

/// Scrambles a whole file table, or unscrambles it. Changing these constants makes every archive unreadable.
inline void applyTableKeystream(std::span<std::byte> table) {
    constexpr uint32_t multiplier = 1664525;
    constexpr uint32_t increment = 1013904223;
    constexpr int firstShift = 11;
    constexpr int secondShift = 23;

    auto state = static_cast<uint32_t>(table.size());
    for (std::byte& byte : table) {
        state = state * multiplier + increment;
        byte ^= static_cast<std::byte>(state ^ (state >> firstShift) ^ (state >> secondShift));
    }
}

} // namespace fs::async::gamearchive

/*
 * Opens a game archive, keeps its unscrambled file table in memory, and fetches and decodes single
 * pieces for the variants. The constructor reads the header, then the table, and then checks the
 * records against the archive's size, so that later reads can use their offsets and sizes without
 * testing them again. Any problem on the way drops the table, after which lookups find nothing.
 * For a request, `readPiece` chooses a piece, remembers it and starts the inner read;
 * `decodePiece` then works on that remembered piece, so no other piece may be started in between.
 */
#include "fs/async/gamearchive/GameArchiveBaseDriver.h"

#include "ovs/Log.h"
#include "str/CString.h"

namespace fs::async::gamearchive {
namespace {

/// Of all files together, which may share their lists. Far more than an archive has room for.
constexpr uint64_t maxPieces = 1 << 22;

} // namespace

// The record is held by value but still points into the driver's table, so it must not be used
// once that table is gone.
class GameArchiveBaseDriver::GameArchiveFile final : public File {
public:
    GameArchiveFile(GameArchiveBaseDriver* driver, char const* path, FileRecord const& record)
        : File(driver, path), record(record) {}

    uint32_t getSize() const override { return record.size(); }

    FileRecord const record;

private:
    bool check(uint32_t offset, uint32_t size, void*) override {
        return static_cast<GameArchiveBaseDriver*>(getDriver())->checkRead(record, offset, size);
    }
};

GameArchiveBaseDriver::GameArchiveBaseDriver(uint32_t slotCount, char const* archivePath, uint32_t nameMode)
    : RelayDriver(slotCount), _archiveFile(archivePath) {
    // Copied before anything can go wrong, because `refuseArchive` logs this path.
    str::copy(_archivePath, archivePath);
    char const* problem = _readHeader();
    if (!problem) {
        problem = _readTable(nameMode == MatchCase);
    }
    if (problem) {
        refuseArchive(problem);
    }
}

char const* GameArchiveBaseDriver::_readHeader() {
    if (!_archiveFile) {
        return "failed to open archive file: ";
    }
    if (!_archiveFile->readSync(0, sizeof(_header), &_header)) {
        return "failed to read archive file header: ";
    }
    if (_header.signature != archiveSignature) {
        return "invalid archive signature: ";
    }
    return _header.version != archiveVersion ? "unsupported archive version: " : nullptr;
}

char const* GameArchiveBaseDriver::_readTable(bool matchCase) {
    // The size is tested before anything of that size is allocated.
    std::vector<std::byte> block(_header.tableSize <= _archiveFile->getSize() ? _header.tableSize : 0);
    // An empty block covers both a table size of 0 and one larger than the archive.
    if (block.empty() || !_archiveFile->readSync(sizeof(_header), _header.tableSize, block.data())) {
        return "failed to read archive file table: ";
    }
    applyTableKeystream(block);
    _table = NameTree::load(std::move(block), FileRecord::layout, matchCase);
    // The block size is a divisor in `_roundedToBlocks`, so zero has to be refused before the
    // pieces are checked.
    return _table && _header.blockSize != 0 && _checkFilesAndMakeBuffer() ? nullptr
                                                                          : "corrupt archive file table: ";
}

bool GameArchiveBaseDriver::_checkFilesAndMakeBuffer() {
    // Buffers are sized by the pieces that exist, which the archive's size bounds, not by the header's
    // claims.
    uint64_t largestRead = 0;
    uint64_t pieceCount = 0;
    for (NameTree::Node const& node : _table->nodes()) {
        FileRecord const file(*_table, node);
        pieceCount += file.isOpenable() ? file.pieceCount() : 0;
        // The running total is tested before this file's pieces are walked, so many files that
        // share one long list cannot multiply the work without limit.
        if (pieceCount > maxPieces || !file.isSound(_header)) {
            return false;
        }
        for (uint32_t i = 0; file.isOpenable() && i < file.pieceCount(); ++i) {
            Piece const piece = file.piece(i);
            // Added up in 64 bits, so that large offsets cannot wrap round and pass. Once this
            // holds, `readPiece` can add the base and the offset in 32 bits.
            if (uint64_t{_header.dataBase} + piece.storedOffset + piece.storedSize() >
                _archiveFile->getSize()) {
                return false;
            }
            largestRead = std::max(largestRead, _roundedToBlocks(piece.storedSize()));
            _largestPieceLength = std::max(_largestPieceLength, piece.length());
        }
    }
    // A rounded read larger than the archive is refused, so a block size of 8192 fails in an
    // archive of 5000 bytes that holds any stored data. The test also keeps the cast to 32 bits
    // from losing anything.
    return largestRead <= _archiveFile->getSize() && allocateInnerBuffer(static_cast<uint32_t>(largestRead));
}

void GameArchiveBaseDriver::refuseArchive(char const* problem) {
    OVS_LOG_ERROR(archiveLogChannel) << problem << _archivePath;
    _table.reset();
    _archiveFile.close();
}

File* GameArchiveBaseDriver::openFile(char const* path) {
    path = skipLeadingSeparator(path);
    NameTree::Node const* const node = _table ? _table->find(_table->root(), path) : nullptr;
    if (!node) {
        return nullptr;
    }
    FileRecord const record(*_table, *node);
    return record.isOpenable() ? new GameArchiveFile(this, path, record) : nullptr;
}

FileRecord const& GameArchiveBaseDriver::recordOf(Request const& request) {
    // The cast holds because `openFile`, which is final, creates no other kind of file.
    return static_cast<GameArchiveFile const*>(request.getFile())->record;
}

void GameArchiveBaseDriver::readPiece(Request const& request, uint32_t offset) {
    _currentPiece = recordOf(request).pieceAt(offset);
    // Only the length is rounded up to whole blocks, not the start, so bytes after the piece may
    // arrive too; `decodePiece` cuts them off.
    readInner(*_archiveFile.get(), _header.dataBase + _currentPiece.storedOffset,
              static_cast<uint32_t>(_roundedToBlocks(_currentPiece.storedSize())));
}

// Unscrambling changes the inner buffer itself, so a piece can be decoded only once for each time
// it is read.
bool GameArchiveBaseDriver::decodePiece(Request const& request, uint8_t* out) {
    std::span<uint8_t> const stored = innerBuffer().first(_currentPiece.storedSize());
    if (!recordOf(request).decode(_currentPiece, stored, {out, _currentPiece.length()})) {
        OVS_LOG_ERROR(archiveLogChannel)
            << "corrupt piece of " << request.getFile()->getPath() << " in " << _archivePath;
        // The message comes first, since the request and its file must not be touched after it has
        // failed. For the same reason a caller that gets false has to return at once.
        failCurrent();
        return false;
    }
    return true;
}

// With blocks of 2048 bytes, a size of 1 or 2048 gives 2048, 2049 gives 4096, and 0 stays 0.
uint64_t GameArchiveBaseDriver::_roundedToBlocks(uint32_t size) const {
    return (uint64_t{size} + _header.blockSize - 1) / _header.blockSize * _header.blockSize;
}

} // namespace fs::async::gamearchive

#pragma once

#include "fs/async/FileHandle.h"
#include "fs/async/RelayDriver.h"
#include "fs/async/gamearchive/FileRecord.h"

namespace fs::async::gamearchive {

inline constexpr char archiveLogChannel[] = "gamearchive";

/// Serves the files of a game archive, which is itself read through the mount table. This class opens the
/// archive, looks names up and fetches pieces; the two variants decide which pieces a request needs.
class GameArchiveBaseDriver : public RelayDriver {
public:
    /// False when the archive is missing or damaged, which is logged. Nothing opens then.
    bool isReady() const { return _table.has_value(); }

protected:
    /// Names keep their case only for a `nameMode` of `MatchCase`.
    GameArchiveBaseDriver(uint32_t slotCount, char const* archivePath, uint32_t nameMode);

    /// The variant's admission test.
    virtual bool checkRead(FileRecord const& file, uint32_t offset, uint32_t size) = 0;

    static FileRecord const& recordOf(Request const& request);
    uint32_t largestPieceLength() const { return _largestPieceLength; }
    /// Logs `problem` with the archive's path, and leaves the driver not ready.
    void refuseArchive(char const* problem);

    /// Starts reading the stored bytes of the piece that holds `offset` of the request's file.
    void readPiece(Request const& request, uint32_t offset);
    Piece const& currentPiece() const { return _currentPiece; }
    /// Decodes the piece that has arrived into `out`. When it is damaged, that fails the request.
    bool decodePiece(Request const& request, uint8_t* out);

private:
    class GameArchiveFile;

    File* openFile(char const* path) final;

    /// Each answers the problem, or null.
    char const* _readHeader();
    char const* _readTable(bool matchCase);
    bool _checkFilesAndMakeBuffer();
    uint64_t _roundedToBlocks(uint32_t size) const;

    PathBuffer _archivePath;
    FileHandle _archiveFile;
    Header _header;
    std::optional<NameTree> _table;
    uint32_t _largestPieceLength = 0;
    Piece _currentPiece = {};
};

} // namespace fs::async::gamearchive

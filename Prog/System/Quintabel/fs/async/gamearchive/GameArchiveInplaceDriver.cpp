/*
 * Decodes each piece directly into the request's destination, with no buffer for unpacked bytes in
 * between. That works only for reads that begin and end on piece boundaries, which the admission
 * test enforces. Each arrival is decoded and reported, and then either completes the request or
 * starts the read of the next piece.
 */
#include "fs/async/gamearchive/GameArchiveInplaceDriver.h"

#include "ovs/Log.h"

namespace fs::async::gamearchive {

bool GameArchiveInplaceDriver::checkRead(FileRecord const& file, uint32_t offset, uint32_t size) {
    if (file.pieceAt(offset).fileOffset != offset) {
        OVS_LOG_ERROR(archiveLogChannel)
            << "Inplace GameArchive driver doesn't support reading not from strick section start. "
               "Offset requested: "
            << offset;
        return false;
    }
    // The last byte is looked up rather than the end, because `offset + size` may be the file's
    // size, where no piece holds a byte.
    if (file.pieceAt(offset + size - 1).fileEnd != offset + size) {
        OVS_LOG_ERROR(archiveLogChannel)
            << "Inplace GameArchive driver doesn't support partial reading of sectors. Size requested: "
            << size << ", file size is " << file.size();
        return false;
    }
    return true;
}

void GameArchiveInplaceDriver::onInnerDataArrived(Request& request) {
    Piece const piece = currentPiece();
    if (!decodePiece(request, request.getDestination() + (piece.fileOffset - request.getOffset()))) {
        return;
    }
    uint32_t const done = piece.fileEnd - request.getOffset();
    request.progress(done);
    if (done == request.getSize()) {
        completeCurrent();
    } else {
        readPiece(request, piece.fileEnd);
    }
}

void createGameArchiveInplaceDriver(DriverPtr& out, uint32_t slotCount, char const* archivePath,
                                    uint32_t nameMode) {
    out = cstl::makeRef<GameArchiveInplaceDriver>(slotCount, archivePath, nameMode);
}

} // namespace fs::async::gamearchive

#pragma once

#include "fs/async/gamearchive/GameArchiveBaseDriver.h"

namespace fs::async::gamearchive {

/// Unpacks straight into the reader's memory, so it admits only reads of whole pieces, such as a whole file.
class GameArchiveInplaceDriver final : public GameArchiveBaseDriver {
public:
    GameArchiveInplaceDriver(uint32_t slotCount, char const* archivePath, uint32_t nameMode)
        : GameArchiveBaseDriver(slotCount, archivePath, nameMode) {}
    ~GameArchiveInplaceDriver() override { awaitInnerReads(); }

private:
    bool checkRead(FileRecord const& file, uint32_t offset, uint32_t size) override;
    void onRequestTaken(Request& request) override { readPiece(request, request.getOffset()); }
    void onInnerDataArrived(Request& request) override;
};

/// `out` receives a driver even when the archive does not open; it then has no files.
void createGameArchiveInplaceDriver(DriverPtr& out, uint32_t slotCount, char const* archivePath,
                                    uint32_t nameMode);

} // namespace fs::async::gamearchive

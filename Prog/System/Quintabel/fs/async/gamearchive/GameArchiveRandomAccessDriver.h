#pragma once

#include "fs/async/gamearchive/GameArchiveBaseDriver.h"

namespace fs::async::gamearchive {

/// Serves any range, through a cache of the piece that it unpacked last. Small reads that fall into that
/// piece don't touch the archive.
class GameArchiveRandomAccessDriver final : public GameArchiveBaseDriver {
public:
    GameArchiveRandomAccessDriver(uint32_t slotCount, char const* archivePath, uint32_t nameMode);
    ~GameArchiveRandomAccessDriver() override { awaitInnerReads(); }

private:
    struct Range {
        uint32_t start = 0;
        uint32_t end = 0;
    };

    bool checkRead(FileRecord const&, uint32_t, uint32_t) override { return true; }
    void onRequestTaken(Request& request) override;
    void onInnerDataArrived(Request& request) override;

    /// Copies what the cache holds of the request, and answers which bytes of the file that was.
    Range _deliverFromCache(Request const& request) const;
    /// Goes on with a request that has all its bytes before `offset`.
    void _continueAt(Request& request, uint32_t offset);

    std::unique_ptr<uint8_t[]> _cache;
    std::optional<FileRecord> _cacheOwner;
    Range _cached;
    /// What the current request got from the cache at its start, perhaps from its middle.
    Range _deliveredEarly;
};

/// `out` receives a driver even when the archive does not open; it then has no files.
void createGameArchiveRandomAccessDriver(DriverPtr& out, uint32_t slotCount, char const* archivePath,
                                         uint32_t nameMode);

} // namespace fs::async::gamearchive

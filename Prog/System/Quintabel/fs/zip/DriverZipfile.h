#pragma once

#include "fs/async/WorkerDriver.h"

#include <string>

struct zip;

namespace fs::async::zip {

/// Serves the entries of a zip file of the machine. A stored entry can be read anywhere; a compressed one
/// only front to back, though reads may skip ahead.
class DriverZipfile final : public WorkerDriver {
public:
    /// What an open does with an entry of one kind. Any other value refuses, too.
    enum Policy : uint32_t { Open, OpenWithWarning, Refuse };

    /// When the archive does not open, that is logged and the driver has no files.
    DriverZipfile(uint32_t slotCount, char const* archivePath, uint32_t compressedPolicy,
                  uint32_t storedPolicy);
    ~DriverZipfile() override;

private:
    File* openFile(char const* path) override;
    bool read(Request const& request) override;

    std::string const _archivePath;
    uint32_t const _compressedPolicy;
    uint32_t const _storedPolicy;
    ::zip* _archive = nullptr;
    /// Guards every call of libzip, since all entries share the archive's one stream.
    thread::CriticalSection _archiveLock;
};

} // namespace fs::async::zip

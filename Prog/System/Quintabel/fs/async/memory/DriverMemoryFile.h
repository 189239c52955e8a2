#pragma once

#include "fs/async/Driver.h"

namespace fs::async::memory {

/// Presents a block of memory as one file: mount it at the file's full path. The block stays the caller's and
/// must outlive the driver. Reads are carried out by the thread that starts them.
class DriverMemoryFile final : public Driver, private File {
public:
    DriverMemoryFile(void const* address, uint32_t size);

private:
    File* openFile(char const* path) override { return *path == '\0' ? this : nullptr; }
    void closeFile(File*) override {}
    void wake() override;
    uint32_t getSize() const override { return _size; }

    uint8_t const* const _address;
    uint32_t const _size;
};

void createDriverMemoryFile(DriverPtr& out, void const* address, uint32_t size);

} // namespace fs::async::memory

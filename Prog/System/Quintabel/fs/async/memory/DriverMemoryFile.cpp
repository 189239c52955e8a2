/*
 * Serves one block of memory as a file. A read runs in the thread that starts it: wake drains the
 * request queue and copies each range straight out of the block, so the driver needs no worker.
 */
#include "fs/async/memory/DriverMemoryFile.h"

#include <cinttypes>
#include <cstdio>
#include <cstring>

namespace fs::async::memory {
namespace {

constexpr uint32_t slotCount = 16;

// An address of 0x1000 and a size of 64 give in-memory-file-at-00001000-size-64, so that different
// blocks get different names.
struct BlockName {
    BlockName(void const* address, uint32_t size) {
        std::snprintf(text, sizeof(text), "in-memory-file-at-%08" PRIx32 "-size-%" PRIu32,
                      static_cast<uint32_t>(reinterpret_cast<uintptr_t>(address)), size);
    }

    PathBuffer text;
};

} // namespace

DriverMemoryFile::DriverMemoryFile(void const* address, uint32_t size)
    : Driver(slotCount),
      File(this, BlockName(address, size).text),
      _address(static_cast<uint8_t const*>(address)),
      _size(size) {}

void DriverMemoryFile::wake() {
    // Threads that start together may take each other's requests, so each goes on until none is left.
    while (Request* const request = takeQueuedRequest()) {
        request->progress(0);
        std::memcpy(request->getDestination(), _address + request->getOffset(), request->getSize());
        request->complete();
    }
}

void createDriverMemoryFile(DriverPtr& out, void const* address, uint32_t size) {
    out = cstl::makeRef<DriverMemoryFile>(address, size);
}

} // namespace fs::async::memory

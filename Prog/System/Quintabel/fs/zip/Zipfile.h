#pragma once

#include "fs/async/File.h"
#include "thread/CriticalSection.h"

#include <span>
#include <zip.h>
#include <zlib.h>

// The open entries of a `DriverZipfile`.
namespace fs::async::zip {

inline constexpr char zipLogChannel[] = "fs/async/zip";

class ZipfileBase : public File {
public:
    /// The entry's bytes as they lie in the archive, and the lock that every use of them needs.
    struct Source {
        zip_file_t* bytes;
        thread::CriticalSection& lock;
    };

    /// Owns the source's stream.
    ZipfileBase(Driver* driver, char const* path, uint32_t size, Source source)
        : File(driver, path), _source(source), _size(size) {}
    ~ZipfileBase() override;

    uint32_t getSize() const final { return _size; }
    /// On the driver's worker thread.
    virtual bool read(uint32_t offset, std::span<uint8_t> destination) = 0;

protected:
    Source const _source;

private:
    uint32_t const _size;
};

class ZipfileStored final : public ZipfileBase {
public:
    using ZipfileBase::ZipfileBase;

    bool read(uint32_t offset, std::span<uint8_t> destination) override;
};

class ZipfileCompressed final : public ZipfileBase {
public:
    ZipfileCompressed(Driver* driver, char const* path, uint32_t size, Source source);
    ~ZipfileCompressed() override { inflateEnd(&_stream); }

    bool read(uint32_t offset, std::span<uint8_t> destination) override;

private:
    bool check(uint32_t offset, uint32_t size, void* destination) override;
    bool _inflate(std::span<uint8_t> out);
    bool _refill();

    static void* zlibAlloc_static(void* opaque, unsigned items, unsigned size);
    static void zlibFree_static(void* opaque, void* address);

    z_stream _stream = {};
    /// The bytes inflated so far. The worker advances it while readers' admission tests look at it.
    std::atomic<uint32_t> _position = 0;
    uint8_t _input[16384];
};

} // namespace fs::async::zip

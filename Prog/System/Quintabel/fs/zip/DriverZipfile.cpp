/*
 * Opens an archive once, hands out a file object for each entry asked for, and reads from those
 * objects on a worker thread. `openFile` consults the policy for the entry's kind and then picks
 * the class that fits it; `read` only passes a request on to that object. The files refer to the
 * driver's lock and archive, so they must be gone before the driver is.
 */
#include "fs/zip/DriverZipfile.h"

#include "fs/zip/Zipfile.h"
#include "ovs/Log.h"

#include <utility>

namespace fs::async::zip {
namespace {

constexpr uint32_t workerStackSize = 256000;

} // namespace

DriverZipfile::DriverZipfile(uint32_t slotCount, char const* archivePath, uint32_t compressedPolicy,
                             uint32_t storedPolicy)
    : WorkerDriver(slotCount, {thread::Priority::current(), thread::StackSize(workerStackSize)},
                   "fs/async/zip"),
      _archivePath(archivePath),
      _compressedPolicy(compressedPolicy),
      _storedPolicy(storedPolicy) {
    int error = 0;
    _archive = zip_open(archivePath, ZIP_RDONLY, &error);
    if (!_archive) {
        OVS_LOG_CRITICAL(zipLogChannel) << "zip_open(\"" << archivePath << "\") failed with code: " << error;
    }
    // Comes last, because the worker calls back into this class and needs its members ready.
    startWorker();
}

DriverZipfile::~DriverZipfile() {
    // The worker has to stop first, since its reads use streams of the archive that is discarded
    // next.
    stopWorker();
    zip_discard(_archive);
}

File* DriverZipfile::openFile(char const* path) {
    thread::ScopedLock const guard(_archiveLock);
    // Drops one leading slash, so "/a/b.txt" is looked up as "a/b.txt".
    char const* const name = *path == '/' ? path + 1 : path;
    zip_stat_t entry;
    if (!_archive || zip_stat(_archive, name, 0, &entry) != 0 || !std::in_range<uint32_t>(entry.size)) {
        return nullptr;
    }
    bool const isStored = entry.comp_method == ZIP_CM_STORE;
    // Stored entries are read by seeking straight to the offset, which works only if the archive
    // holds exactly the file's bytes.
    if (isStored && entry.comp_size != entry.size) {
        OVS_LOG_ERROR(zipLogChannel) << "In-zip (" << _archivePath << ") file with name " << path
                                     << " has two sizes";
        return nullptr;
    }

    uint32_t const policy = isStored ? _storedPolicy : _compressedPolicy;
    if (policy == OpenWithWarning) {
        OVS_LOG_WARNING(zipLogChannel) << "In-zip (" << _archivePath << ") file with name " << path << " is "
                                       << (isStored ? "stored" : "compressed");
    } else if (policy != Open) {
        return nullptr;
    }

    // The flag asks for the bytes without libzip's own decompression, as `ZipfileCompressed`
    // inflates them itself.
    ZipfileBase::Source const source{zip_fopen_index(_archive, entry.index, ZIP_FL_COMPRESSED), _archiveLock};
    auto const size = static_cast<uint32_t>(entry.size);
    if (!source.bytes) {
        return nullptr;
    }
    if (isStored) {
        return new ZipfileStored(this, path, size, source);
    }
    return new ZipfileCompressed(this, path, size, source);
}

bool DriverZipfile::read(Request const& request) {
    // The cast relies on `openFile` making nothing but kinds of `ZipfileBase`.
    auto& file = static_cast<ZipfileBase&>(*request.getFile());
    return file.read(request.getOffset(), {request.getDestination(), request.getSize()});
}

} // namespace fs::async::zip

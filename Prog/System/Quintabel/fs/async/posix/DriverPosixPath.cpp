#include "fs/async/posix/DriverPosixPath.h"

#include "trace/Tracer.h"

#include <cstdio>
#include <cstring>
#include <sys/stat.h>
#include <utility>

namespace fs::async::posix {
namespace {

constexpr uint32_t workerStackSize = 131072;

class FilePosixPath final : public File {
public:
    FilePosixPath(Driver* driver, char const* path, std::FILE* stream, uint32_t size)
        : File(driver, path), _stream(stream), _size(size) {}
    ~FilePosixPath() override { std::fclose(_stream); }

    uint32_t getSize() const override { return _size; }

    bool read(uint32_t offset, uint32_t size, void* destination) {
        return fseeko(_stream, offset, SEEK_SET) == 0 && std::fread(destination, size, 1, _stream) == 1;
    }

private:
    std::FILE* const _stream;
    uint32_t const _size;
};

} // namespace

DriverPosixPath::DriverPosixPath(uint32_t slotCount, char const* root)
    : WorkerDriver(slotCount, {thread::Priority::current(), thread::StackSize(workerStackSize)},
                   "fs-as-path") {
    std::string_view const folder = root;
    bool const needsSeparator = !folder.empty() && !folder.ends_with('/');
    _ready = joinPath(_root, folder, needsSeparator ? "/" : "") && startWorker();
}

DriverPosixPath::~DriverPosixPath() {
    stopWorker();
}

File* DriverPosixPath::openFile(char const* path) {
    if (_root[0] == '\0') {
        path += std::strspn(path, "/"); // It would be an absolute path otherwise.
    }
    PathBuffer fullPath;
    if (!_ready || climbsAboveRoot(path) || !joinPath(fullPath, _root, path)) {
        return nullptr;
    }
    std::FILE* const stream = std::fopen(fullPath, "rb");
    if (!stream) {
        return nullptr;
    }
    struct stat status;
    if (fstat(fileno(stream), &status) != 0 || !std::in_range<uint32_t>(status.st_size)) {
        std::fclose(stream);
        return nullptr;
    }
    return new FilePosixPath(this, fullPath, stream, static_cast<uint32_t>(status.st_size));
}

bool DriverPosixPath::read(Request const& request) {
    auto& file = static_cast<FilePosixPath&>(*request.getFile());
    return file.read(request.getOffset(), request.getSize(), request.getDestination());
}

void createDriverPosixPath(DriverPtr& out, uint32_t slotCount, char const* root) {
    tq::trace::Scope const scope;
    auto const driver = cstl::makeRef<DriverPosixPath>(slotCount, root);
    out = driver && driver->isReady() ? driver.get() : nullptr;
}

} // namespace fs::async::posix

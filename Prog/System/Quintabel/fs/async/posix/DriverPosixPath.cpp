/*
 * Opens files under a root folder and reads them with pread on a worker thread. The constructor
 * settles the root prefix and starts the worker. openFile checks and joins the path, then hands
 * the descriptor and the size found at that moment to a file object, which read uses for each
 * later request.
 */
#include "fs/async/posix/DriverPosixPath.h"

#include "trace/Tracer.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace fs::async::posix {
namespace {

constexpr uint32_t workerStackSize = 131072;

class FilePosixPath final : public File {
public:
    FilePosixPath(Driver* driver, char const* path, int descriptor, uint32_t size)
        : File(driver, path), _descriptor(descriptor), _size(size) {}
    ~FilePosixPath() override { close(_descriptor); }

    uint32_t getSize() const override { return _size; }

    /// One system call as a rule, where a stream's seek and read would take two or three.
    bool read(uint32_t offset, uint32_t size, uint8_t* destination) const {
        for (uint32_t done = 0; done < size;) {
            ssize_t const count =
                TEMP_FAILURE_RETRY(pread(_descriptor, destination + done, size - done, offset + done));
            // Zero means the end of the file: it is shorter now than the request expects, and
            // going on would loop for ever.
            if (count <= 0) {
                return false;
            }
            done += static_cast<uint32_t>(count);
        }
        return true;
    }

private:
    int const _descriptor;
    uint32_t const _size;
};

} // namespace

DriverPosixPath::DriverPosixPath(uint32_t slotCount, char const* root)
    : WorkerDriver(slotCount, {thread::Priority::current(), thread::StackSize(workerStackSize)},
                   "fs-as-path") {
    std::string_view const folder = root;
    // A root of data becomes data/, data/ stays as it is, and an empty one stays empty, so that
    // paths are taken from the working folder.
    bool const needsSeparator = !folder.empty() && !folder.ends_with('/');
    _ready = joinPath(_root, folder, needsSeparator ? "/" : "") && startWorker();
}

DriverPosixPath::~DriverPosixPath() {
    // Stopped here, while this class's read can still be called.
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
    int const descriptor = open(fullPath, O_RDONLY | O_CLOEXEC);
    if (descriptor < 0) {
        return nullptr;
    }
    struct stat status;
    // Sizes are 32 bits wide here, so a file of 4294967296 bytes is refused. No file object owns
    // the descriptor yet, hence the close by hand.
    if (fstat(descriptor, &status) != 0 || !std::in_range<uint32_t>(status.st_size)) {
        close(descriptor);
        return nullptr;
    }
    return new FilePosixPath(this, fullPath, descriptor, static_cast<uint32_t>(status.st_size));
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

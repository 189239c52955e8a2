/*
 * Keeps a table of path prefixes with their drivers and turns an open into a search through it.
 * Mount paths and opened paths pass through the same `normalizePath`, so they can be compared as
 * plain text. The live mounts are sorted again after each change; an open collects its matches in
 * that order under the lock, then asks their drivers without it.
 */
#include "fs/async/Manager.h"

#include "trace/Tracer.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace fs::async {
namespace {

/// How many matching mounts one open tries.
constexpr size_t maxCandidates = 16;
constexpr int openTraceLevel = 3;

bool isSeparator(char character) {
    return character == '/' || character == '\\';
}

} // namespace

Manager::Manager(uint32_t capacity) : _mounts(capacity) {}

Manager::~Manager() {
    // The table is kept in lookup order, so the order of mounting has to be restored from the
    // sequence numbers first.
    std::ranges::sort(_liveMounts(), std::greater(), &Mount::sequence);
    for (Mount& mount : _liveMounts()) {
        mount.driver = nullptr;
    }
}

bool Manager::normalizePath(PathBuffer& out, char const* in) {
    size_t length = 0;
    out[length++] = '/';
    for (; *in; ++in) {
        bool const startsComponent = out[length - 1] == '/';
        // Right after a '/', another separator or a "." component adds nothing: "a/./b//c" becomes
        // "/a/b/c". A ".." is copied like a name, and so is a "." at the very end.
        if (startsComponent && (isSeparator(in[0]) || (in[0] == '.' && isSeparator(in[1])))) {
            continue;
        }
        // Keeps a byte for the terminator, so 259 characters fit, the leading '/' included.
        if (length + 1 == pathCapacity) {
            out[0] = '\0';
            return false;
        }
        out[length++] = isSeparator(*in) ? '/' : *in;
    }
    out[length] = '\0';
    return true;
}

bool Manager::mount(DriverPtr const& driver, char const* path) {
    thread::ScopedLock const guard(_lock);
    // The path is written straight into the first spare slot, so the test for a full table must
    // come before it. The slot is not live until `_count` grows, and a failure here leaves the
    // live mounts as they were.
    if (!driver || _count == _mounts.size() || !normalizePath(_mounts[_count].path, path)) {
        return false;
    }
    Mount& mount = _mounts[_count];
    mount.driver = driver;
    mount.length = std::strlen(mount.path);
    mount.sequence = _nextSequence++;
    ++_count;
    _sortForLookup();
    return true;
}

DriverPtr Manager::unmount(char const* path) {
    thread::ScopedLock const guard(_lock);
    pumpAll();

    PathBuffer wanted;
    if (!normalizePath(wanted, path)) {
        return {};
    }
    for (Mount& mount : _liveMounts()) {
        if (std::strcmp(mount.path, wanted) == 0) {
            // Copied out first, because the next assignment replaces the reference in this slot.
            DriverPtr driver = mount.driver;
            // The vacated last slot keeps its reference until a later mount takes it.
            mount = _mounts[--_count];
            _sortForLookup();
            return driver;
        }
    }
    return {};
}

void Manager::pumpAll() {
    thread::ScopedLock const guard(_lock);
    for (size_t i = 0; i < _count; ++i) {
        _mounts[i].driver->pump();
    }
}

File* Manager::open(char const* path) {
    tq::trace::Scope const scope(openTraceLevel);
    return path && instance() ? instance()->_open(path) : nullptr;
}

void Manager::closeFile(File* file) {
    if (file && instance()) {
        file->getDriver()->closeFileLocked(file);
    }
}

File* Manager::_open(char const* path) {
    PathBuffer fullPath;
    if (!normalizePath(fullPath, path)) {
        return nullptr;
    }

    // Each candidate holds its own reference, so an unmount on another thread cannot destroy a
    // driver that is still to be asked.
    struct Candidate {
        DriverPtr driver;
        char const* remainder = nullptr;
    };
    std::array<Candidate, maxCandidates> candidates;
    size_t count = 0;
    {
        thread::ScopedLock const guard(_lock);
        for (Mount const& mount : _liveMounts()) {
            if (count < maxCandidates && std::strncmp(mount.path, fullPath, mount.length) == 0) {
                // The remainder points into `fullPath`, just behind the prefix: for "/data/a.bin"
                // a mount at "/data" leaves "/a.bin", one at "/data/" leaves "a.bin".
                candidates[count++] = {mount.driver, fullPath + mount.length};
            }
        }
    }

    // Without the table lock: a driver may take long, or open its backing file through the table.
    for (Candidate const& candidate : std::span(candidates.data(), count)) {
        if (File* const file = candidate.driver->openFileLocked(candidate.remainder)) {
            return file;
        }
    }
    return nullptr;
}

// A mount at "/data/sound" comes before one at "/data", so the more specific one is asked first.
// The sort is stable, so a mount just added at a path already in use goes behind those that are
// there.
void Manager::_sortForLookup() {
    std::ranges::stable_sort(_liveMounts(), [](Mount const& a, Mount const& b) {
        return a.length != b.length ? a.length > b.length : std::strcmp(a.path, b.path) > 0;
    });
}

} // namespace fs::async

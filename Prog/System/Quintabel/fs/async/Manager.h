#pragma once

#include "cstl/Singleton.h"
#include "fs/async/Driver.h"

#include <span>
#include <vector>

namespace fs::async {

/// The mount table, through which every game file is reached. A mount binds a path prefix to a driver; an
/// open asks the drivers of all matching mounts, longest prefix first, until one has the file.
///
/// Prefixes match as plain, case-sensitive text, not by components: a mount at "/tex" also sees
/// "/textures/a". `fs::System` creates and destroys the one instance. Any thread may use it.
class Manager : public cstl::Singleton<Manager> {
public:
    explicit Manager(uint32_t capacity);
    /// Lets go of the drivers newest first, since later mounts may read through earlier ones.
    ~Manager();

    /// Makes `in` absolute, with '/' as its only separator and without empty or "." components in the middle.
    /// False when the result does not fit.
    static bool normalizePath(PathBuffer& out, char const* in);

    /// False when there is no driver, the path is too long or the table is full.
    bool mount(DriverPtr const& driver, char const* path);
    /// Removes the first mount at `path` and returns its driver; empty when there is none.
    DriverPtr unmount(char const* path);
    void pumpAll();

    /// Null when no mounted driver has the file, or when there is no table.
    static File* open(char const* path);
    /// Gives a file back to its driver. Does nothing for null, or once the table is gone.
    static void closeFile(File* file);

private:
    struct Mount {
        DriverPtr driver;
        PathBuffer path = {};
        size_t length = 0;
        uint32_t sequence = 0;
    };

    File* _open(char const* path);
    std::span<Mount> _liveMounts() { return {_mounts.data(), _count}; }
    void _sortForLookup();

    /// All slots; the first `_count` are live.
    std::vector<Mount> _mounts;
    size_t _count = 0;
    uint32_t _nextSequence = 0;
    thread::CriticalSection _lock;
};

} // namespace fs::async

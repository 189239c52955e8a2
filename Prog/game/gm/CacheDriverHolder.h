#pragma once

#include "cstl/Singleton.h"
#include "fs/async/Driver.h"

namespace cache {

/// Keeps the driver of the cache folder, from the file system's set-up until the application's term.
class CacheDriverHolder : public cstl::Singleton<CacheDriverHolder> {
public:
    explicit CacheDriverHolder(fs::async::DriverPtr driver) : _driver(std::move(driver)) {}

    /// Empty when the driver couldn't be made.
    fs::async::DriverPtr const& driver() const { return _driver; }

    /// Whether the cache itself has the file, whatever the data folder holds.
    bool isInCache(char const* name) const {
        fs::async::File* const file = _driver ? _driver->openFileLocked(name) : nullptr;
        if (file) {
            file->getDriver()->closeFileLocked(file);
        }
        return file != nullptr;
    }

private:
    fs::async::DriverPtr _driver;
};

} // namespace cache

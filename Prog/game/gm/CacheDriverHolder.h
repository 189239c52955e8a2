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

private:
    fs::async::DriverPtr _driver;
};

} // namespace cache

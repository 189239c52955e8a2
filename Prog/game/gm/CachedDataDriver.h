#pragma once

#include "fs/async/Driver.h"

#include <string_view>

namespace gm {

/// What the game sees of the cache folder: everything but scripts. A download must not be able to run, or to
/// keep the game from starting.
class CachedDataDriver final : public fs::async::Driver {
public:
    explicit CachedDataDriver(fs::async::DriverPtr cache) : Driver(1), _cache(std::move(cache)) {}

    void pump() override { _cache->pump(); }

private:
    /// Lua scripts are below one folder, and command scripts anywhere.
    static bool _isScript(std::string_view path) {
        return path.starts_with("scripts/") || path.ends_with(".gm");
    }

    fs::async::File* openFile(char const* path) override {
        return _isScript(path) ? nullptr : _cache->openFileLocked(path);
    }

    fs::async::DriverPtr const _cache;
};

} // namespace gm

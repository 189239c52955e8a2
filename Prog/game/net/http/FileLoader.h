#pragma once

#include "game/net/http/Endpoint.h"

namespace luax {
class Object;
}

namespace net::http {

/// Downloads the files below one path of a server, for the scripts. A download gets one attempt, and a later
/// frame calls its callback, even if the loader is gone by then. UI thread only.
class FileLoader {
public:
    /// `path` has no leading slash.
    FileLoader(char const* host, uint32_t port, char const* path) : _endpoint(host, port, path) {}

    /// The callback gets a stream of the file, which is the script's, and false; or nil and true.
    void loadAsync(char const* fileName, luax::Object const& callback);

    /// Saves the file in the cache folder, and tells the callback whether that has failed. A file of another
    /// size than `expectedSize` fails and is not saved, unless that is 0.
    void loadAndSaveAsync(char const* fileName, luax::Object const& callback, uint32_t expectedSize);

private:
    Endpoint _endpoint;
};

} // namespace net::http

#pragma once

#include <cstddef>
#include <string>

/// The folder of downloaded files, which shadow the data folder's files of the same names, scripts apart. Any
/// thread may use it while the platform glue exists.
namespace cache {

/// A native path, without a closing separator. The folder need not exist.
std::string getCacheFolder();

/// Replaces the file, or else leaves it as it was, logs why and gives false. The name may hold folders, with
/// either kind of slash, but no "..".
bool writeFile(char const* name, void const* data, size_t size);

/// Removes the folder with all that is in it.
void clearCache();

} // namespace cache

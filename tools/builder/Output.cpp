/*
 * Ends the program with a message on the error stream, and writes finished bytes to disk, where a
 * failure ends the same way.
 */
#include "tools/builder/Output.h"

#include "cstl/ByteReader.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace builder {

void fail(std::string_view message) {
    std::fprintf(stderr, "builder: %.*s\n", static_cast<int>(message.size()), message.data());
    std::abort();
}

void writeFile(std::string const& path, std::span<std::byte const> bytes) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    std::ofstream file(path, std::ios::binary);
    file.write(cstl::asText(bytes).data(), static_cast<std::streamsize>(bytes.size()));
    // Closed before the test, since flushing the last bytes can fail too.
    file.close();
    if (!file) {
        fail("cannot write " + path);
    }
}

} // namespace builder

#pragma once

#include "cstl/ByteReader.h"

#include <optional>
#include <string>

namespace sbf2 {

/// What the chunks of a primary file say.
struct Header {
    /// Records that are known to lie inside the image.
    struct Table {
        uint32_t offset = 0;
        uint32_t count = 0;
    };

    /// Nothing, with the reason logged, for a file that is damaged or meant for another platform.
    static std::optional<Header> read(cstl::Bytes image);

    Table files;
    Table imports;
    /// Left by the tool that wrote the file.
    std::string firstString;
    std::string secondString;
    std::string info;
};

/// Logs that the file is damaged, and answers false.
bool refuseFormat(char const* problem);

} // namespace sbf2

#pragma once

#include "tools/builder/ImageArena.h"

namespace builder {

class Image;

/// A data-manager file under construction, for the target that this code runs on. Each section is named by
/// the path under which references find it; one of them should bear the file's own path, unless it is the
/// only one.
class DataFile {
public:
    struct Section {
        std::string name;
        ImageBytes contents;
        uint32_t postLoaderId;
        uint32_t allocatorId = 0;
    };

    /// Takes the image as it is now. The result is valid until the next section is added.
    Section& addImage(std::string name, Image const& image);

    /// Bytes that are loaded as they are. Their first byte is the root.
    Section& addPlain(std::string name, std::span<std::byte const> bytes, uint32_t alignment = 4);

    Bytes write() const;

private:
    std::vector<Section> _sections;
};

/// A file with one section.
Bytes dataFile(std::string name, Image const& image);

} // namespace builder

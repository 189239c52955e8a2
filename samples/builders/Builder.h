#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>

namespace samples {

/// Where a builder finds its descriptions, and where it leaves the game's files. A failure ends the program.
struct Folders {
    /// `name` is relative to samples/sources.
    std::string read(std::filesystem::path const& name) const;

    /// `name` is relative to the game's data folder; folders on the way are made.
    void write(std::filesystem::path const& name, std::span<std::byte const> contents) const;

    std::filesystem::path sources;
    /// Has a PNG file for each drawing in sources/pictures.
    std::filesystem::path rendered;
    std::filesystem::path data;
};

/// Has the build call a function that writes some of the sample data, or else calls `builder::fail`:
///
///     Builder const fonts(buildFonts);
///
/// Builders run in no particular order.
class Builder {
public:
    explicit Builder(void (*build)(Folders const&));

    static void runAll(Folders const& folders);

private:
    static inline Builder const* _first = nullptr;

    void (*_build)(Folders const&);
    Builder const* _next;
};

} // namespace samples

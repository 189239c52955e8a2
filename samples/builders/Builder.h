#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace samples {

/// Where a builder finds its descriptions, and where it leaves the game's files. Failures are printed.
struct SampleFolders {
    /// `name` is relative to samples/sources.
    std::optional<std::string> read(std::filesystem::path const& name) const;

    /// `name` is relative to the game's data folder; folders on the way are made.
    bool write(std::filesystem::path const& name, std::span<std::byte const> contents) const;

    std::filesystem::path sources;
    std::filesystem::path data;
};

/// Has the build call a function that writes some of the sample data, and answers whether it could:
///
///     Builder const fonts("fonts", buildFonts);
///
/// Builders run in no particular order.
class Builder {
public:
    Builder(char const* name, bool (*build)(SampleFolders const&));

    static bool runAll(SampleFolders const& folders);

private:
    static inline Builder const* _first = nullptr;

    char const* _name;
    bool (*_build)(SampleFolders const&);
    Builder const* _next;
};

} // namespace samples

#pragma once

#include "platform/graphics/Painter.h"

#include <map>
#include <optional>

namespace platform {

/// One line of a layout file (docs/formats.md), with the lines indented below it.
/// An attribute that is missing gives nothing; a malformed one is logged and gives nothing too.
class LayoutNode {
public:
    /// The file's one outermost line. Logs why there is none.
    static std::optional<LayoutNode> read(std::string const& path);

    std::string const& kind() const { return _kind; }
    std::string const& name() const { return _name; }
    std::vector<LayoutNode> const& children() const { return _children; }

    /// "@ID" stands for that string resource.
    std::optional<String> text(char const* attribute) const;
    std::optional<int> number(char const* attribute) const;
    /// "x,y,width,height"
    std::optional<Rectangle> rectangle(char const* attribute) const;
    /// "#RRGGBB" or "#RRGGBBAA"
    std::optional<Color> color(char const* attribute) const;
    /// The picture of that name in the resource folder; empty without one.
    Bitmap bitmap(char const* attribute) const;
    /// Whether the attribute has exactly this value.
    bool is(char const* attribute, std::string_view value) const;

    /// Logs a problem with the file's name and this line's number.
    void complain(std::string const& problem) const;

private:
    bool _parse(std::string_view line);
    std::string const* _find(char const* attribute) const;
    std::nullopt_t _malformed(char const* attribute) const;

    std::string _place;
    size_t _indent = 0;
    std::string _kind;
    std::string _name;
    std::map<std::string, std::string, std::less<>> _attributes;
    std::vector<LayoutNode> _children;
};

} // namespace platform

/*
 * Parses an indented text file into a tree of nodes and converts attribute values on request.
 * Reading goes line by line: each line is parsed on its own and then hung below the nearest
 * earlier line with a smaller indent. A line that breaks the syntax fails the whole file, whereas
 * values are checked only when a getter asks for them, and a bad one costs just that value.
 */
#include "platform/controls/LayoutNode.h"

#include "platform/app/App.h"
#include "platform/app/AppResource.h"
#include "platform/base/Log.h"
#include "platform/base/Parsing.h"
#include "platform/io/Paths.h"
#include "platform/media/Image.h"

namespace platform {
namespace {

// Each level of nesting needs a larger indent than its parent, so this also limits the depth of
// the tree, and with it the recursion of code that walks it.
constexpr size_t maxIndent = 100;

/// Small enough that sums of coordinates cannot overflow.
std::optional<int> parseCoordinate(std::string_view text) {
    // Parsed as a short, so accepted values lie between -32768 and 32767; the result is widened to
    // int for the callers.
    auto const number = parseNumber<short>(text);
    return number ? std::optional<int>(*number) : std::nullopt;
}

} // namespace

std::optional<LayoutNode> LayoutNode::read(std::string const& path) {
    auto const text = readWholeFile(path);
    if (!text) {
        log(logTag, "cannot read the layout %s", path.c_str());
        return std::nullopt;
    }
    // A nameless node above the outermost lines, so that they find a parent like any other line.
    LayoutNode file;
    std::string_view rest = *text;
    // The number advances for skipped lines too, so messages give the true line in the file.
    for (int number = 1; !rest.empty(); ++number) {
        std::string_view const line = takeUntil(rest, "\n");
        if (trimmed(line).empty() || trimmed(line).starts_with('#')) {
            continue;
        }
        LayoutNode node;
        node._place = path + ", line " + std::to_string(number);
        if (!node._parse(line)) {
            node.complain("expected a kind of control, its name and attribute=value pairs");
            return std::nullopt;
        }
        // Goes down through the last child while that child is indented less than the new line.
        // After indents 0, 4, 8, another line with 4 descends to the first node and stops there,
        // becoming a sibling of the second. The search starts afresh for each line, because
        // push_back may move nodes and invalidate pointers to them.
        LayoutNode* parent = &file;
        while (!parent->_children.empty() && parent->_children.back()._indent < node._indent) {
            parent = &parent->_children.back();
        }
        parent->_children.push_back(std::move(node));
    }
    // An empty file and one with two outermost lines both fail here.
    if (file._children.size() != 1) {
        log(logTag, "%s: expected one form or popup", path.c_str());
        return std::nullopt;
    }
    return std::move(file._children.front());
}

std::optional<String> LayoutNode::text(char const* attribute) const {
    std::string const* const value = _find(attribute);
    if (!value) {
        return std::nullopt;
    }
    String text = *value;
    // Without an app instance there are no string resources to ask, and the value is returned as
    // written, with its "@".
    if (auto* const app = Tizen::App::App::GetInstance(); app && value->starts_with('@')) {
        app->GetAppResource()->GetString(value->substr(1), text);
    }
    return text;
}

std::optional<int> LayoutNode::number(char const* attribute) const {
    std::string const* const value = _find(attribute);
    auto const number = value ? parseCoordinate(*value) : std::nullopt;
    // A missing attribute gives nothing silently; only one that is present but unreadable is
    // logged.
    return value && !number ? _malformed(attribute) : number;
}

std::optional<Rectangle> LayoutNode::rectangle(char const* attribute) const {
    std::string const* const value = _find(attribute);
    if (!value) {
        return std::nullopt;
    }
    std::string_view rest = *value;
    // Each call takes its part off the front of rest, so the order of these statements decides
    // which number is which.
    auto const x = parseCoordinate(takeUntil(rest, ","));
    auto const y = parseCoordinate(takeUntil(rest, ","));
    auto const width = parseCoordinate(takeUntil(rest, ","));
    auto const height = parseCoordinate(rest);
    if (!x || !y || !width || !height) {
        return _malformed(attribute);
    }
    return Rectangle{*x, *y, *width, *height};
}

std::optional<Color> LayoutNode::color(char const* attribute) const {
    std::string const* const value = _find(attribute);
    if (!value) {
        return std::nullopt;
    }
    // A colour without alpha becomes opaque. "#102030" turns into "#102030FF", and the shifts then
    // give 0x10, 0x20, 0x30 and 0xFF.
    std::string const withAlpha = value->size() == 7 ? *value + "FF" : *value;
    bool const hasShape = withAlpha.size() == 9 && withAlpha.starts_with('#');
    auto const rgba = hasShape ? parseNumber<std::uint32_t>(withAlpha.substr(1), 16) : std::nullopt;
    if (!rgba) {
        return _malformed(attribute);
    }
    auto const byte = [&](int shift) { return static_cast<std::uint8_t>(*rgba >> shift); };
    return Color{byte(24), byte(16), byte(8), byte(0)};
}

Bitmap LayoutNode::bitmap(char const* attribute) const {
    std::string const* const value = _find(attribute);
    auto const bitmap =
        value ? Tizen::Media::Image().DecodeN("/Res/" + *value, Tizen::Graphics::PixelFormat::Argb8888)
              : nullptr;
    return bitmap ? *bitmap : Bitmap();
}

bool LayoutNode::is(char const* attribute, std::string_view value) const {
    std::string const* const found = _find(attribute);
    return found && *found == value;
}

void LayoutNode::complain(std::string const& problem) const {
    log(logTag, "%s: %s", _place.c_str(), problem.c_str());
}

bool LayoutNode::_parse(std::string_view line) {
    _indent = line.find_first_not_of(blanks);
    _kind = takeWord(line);
    // The name is optional: the second word is the name unless it contains "=". In "Button ok
    // action=3" it is "ok"; in "Button action=3" the name stays empty and the word is left for the
    // loop below.
    if (std::string_view rest = line, word = takeWord(rest); word.find('=') == std::string_view::npos) {
        _name = word;
        line = rest;
    }
    while (!(line = trimmed(line)).empty()) {
        // The "=" must come before the next blank. This rejects a stray word such as "wide" in
        // "wide corner=4", which would otherwise become part of the attribute's name.
        if (line.find('=') == std::string_view::npos || line.find('=') > line.find_first_of(blanks)) {
            return false;
        }
        // An attribute given twice keeps its last value.
        std::string& value = _attributes[std::string(takeUntil(line, "="))];
        // Quotes allow blanks inside a value. There is no escape, so the next quote ends it, and a
        // missing closing quote fails the line.
        if (!line.starts_with('"')) {
            value = takeUntil(line, blanks);
        } else if (line.remove_prefix(1); line.find('"') != std::string_view::npos) {
            value = takeUntil(line, "\"");
        } else {
            return false;
        }
    }
    return _indent <= maxIndent;
}

// The pointer leads into this node's own map, so it is valid only as long as the node is.
std::string const* LayoutNode::_find(char const* attribute) const {
    auto const found = _attributes.find(attribute);
    return found == _attributes.end() ? nullptr : &found->second;
}

// Returns nullopt_t so that getters of different optional types can log and return in one
// statement.
std::nullopt_t LayoutNode::_malformed(char const* attribute) const {
    complain(std::string("malformed value of ") + attribute);
    return std::nullopt;
}

} // namespace platform

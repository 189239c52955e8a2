/*
 * Loads an XML document and splices in the files named by its include instructions. loadNestedFile
 * parses a file and calls expandIncludes, which has expandInclude load the file of each
 * instruction through loadNestedFile again; the depth and a shared count bound this recursion. A
 * failure at any level is logged and fails the whole load, though the document may be partly
 * expanded by then.
 */
#include "anim/reader/DescriptionText.h"

#include "fs/async/FileHandle.h"
#include "ovs/Log.h"
#include "ovs/Path.h"

#include <algorithm>
#include <ranges>

namespace anim::xml {
namespace {

// Default parsing drops processing instructions, and the includes are written as such.
constexpr unsigned parseOptions = pugi::parse_default | pugi::parse_pi;

/// Stops a file that includes itself, under whatever spelling of its path.
constexpr int maxIncludeDepth = 16;

/// In all, since a few small files that include each other several times could go on for years.
constexpr int maxIncludes = 1000;

bool loadNestedFile(pugi::xml_document& document, char const* path, int depth, int& includeCount);

std::vector<pugi::xml_node> findIncludes(pugi::xml_document const& document) {
    std::vector<pugi::xml_node> includes;
    document.find_node([&](pugi::xml_node node) {
        if (node.type() == pugi::node_pi && node.name() == std::string_view("include")) {
            includes.push_back(node);
        }
        // Reporting no match makes the search visit the whole tree.
        return false;
    });
    return includes;
}

bool expandInclude(pugi::xml_node instruction, char const* includingPath, int depth, int& includeCount) {
    char folder[ovsMaxPath];
    char path[ovsMaxPath] = "";
    pugi::xml_document included;
    // The top file has depth 0, so files down to depth 16 can load. The depth alone would be a
    // weak bound: sixteen levels that each include the next file twice come to 2 + 4 + ... + 65536
    // = 131070 loads.
    if (depth == maxIncludeDepth || ++includeCount > maxIncludes || !ovsPathGetDir(folder, includingPath) ||
        !ovsPathCombine(path, folder, instruction.value()) ||
        !loadNestedFile(included, path, depth + 1, includeCount)) {
        OVS_LOG_ERROR(readerLogModule)
            << "Failed to open include file '" << instruction.value() << "' (abspath '" << path << "')";
        return false;
    }
    // Copied from last to first, each directly after the instruction, to keep the order: of A and
    // B, B goes in first and A then lands before it. The instruction itself stays in the tree.
    for (pugi::xml_node node = included.last_child(); node; node = node.previous_sibling()) {
        if (!instruction.parent().insert_copy_after(node, instruction)) {
            OVS_LOG_ERROR(readerLogModule) << "Failed to append include file '" << instruction.value()
                                           << "' (abspath '" << path << "') to document";
            return false;
        }
    }
    return true;
}

bool expandIncludes(pugi::xml_document& document, char const* path, int depth, int& includeCount) {
    // Listed beforehand, because what is copied in brings its own, expanded instructions along.
    std::vector<pugi::xml_node> const includes = findIncludes(document);
    return std::ranges::all_of(std::views::reverse(includes), [&](pugi::xml_node include) {
        return expandInclude(include, path, depth, includeCount);
    });
}

bool loadNestedFile(pugi::xml_document& document, char const* path, int depth, int& includeCount) {
    std::optional<std::vector<std::byte>> text = fs::async::readWholeFile(path);
    if (!text) {
        // Opened only to choose the message.
        bool const exists = static_cast<bool>(fs::async::FileHandle(path));
        OVS_LOG_ERROR(readerLogModule) << (exists ? "File read error '" : "File not found '") << path << "'";
        return false;
    }
    // load_string needs a terminated text. It parses a copy, so the buffer may go when this
    // function returns.
    text->push_back(std::byte{0});
    auto const parsed = document.load_string(reinterpret_cast<char const*>(text->data()), parseOptions);
    if (!parsed) {
        OVS_LOG_ERROR(readerLogModule) << "File parse error '" << path << "': " << parsed.description();
        return false;
    }
    return expandIncludes(document, path, depth, includeCount);
}

} // namespace

bool loadFile(pugi::xml_document& document, char const* path) {
    int includeCount = 0;
    return loadNestedFile(document, path, 0, includeCount);
}

bool loadString(pugi::xml_document& document, char const* text) {
    auto const parsed = document.load_string(text, parseOptions);
    if (!parsed) {
        OVS_LOG_ERROR(readerLogModule) << "Failed to parse string " << text << ": " << parsed.description();
        return false;
    }
    int includeCount = 0;
    // A string has no path of its own, so "." stands in for that of the including file.
    return expandIncludes(document, ".", 0, includeCount);
}

} // namespace anim::xml

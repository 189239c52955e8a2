#pragma once

#include "cstl/ByteReader.h"

#include <optional>
#include <vector>

namespace fs::async {

/// How a driver with a listing of its own compares names.
enum NameMode : uint32_t { IgnoreCase = 0, MatchCase = 1 };

/// A stored tree of folders and files: an archive's file table, or a file server's listing. The formats
/// differ only in their records, which all begin with a pointer to the name. Read-only once loaded.
class NameTree {
public:
    struct Layout {
        uint32_t recordSize;
        /// Where a record holds its child count; the pointer to the children follows.
        uint32_t childCountOffset;
    };

    struct Node {
        /// The word at `offset` of the stored record.
        uint32_t field(uint32_t offset) const;

        char const* name; ///< empty for the root
        std::byte const* record;
        uint32_t firstChild = 0;
        uint32_t childCount = 0;
    };

    /// Checks every pointer, count and name that the tree is made of; nothing for a damaged block.
    static std::optional<NameTree> load(std::vector<std::byte> block, Layout layout, bool matchCase);

    NameTree(NameTree&&) = default;
    NameTree& operator=(NameTree&&) = default;

    Node const& root() const { return _nodes.front(); }
    std::span<Node const> nodes() const { return _nodes; }

    /// Both answer null when there is none.
    Node const* findChild(Node const& folder, std::string_view name) const;
    /// Every '/' of `path` ends a name, even an empty one.
    Node const* find(Node const& folder, std::string_view path) const;

    /// The `size` bytes that a pointer of the block designates; nothing for null, or when they lie outside.
    std::optional<cstl::Bytes> resolve(uint32_t pointer, uint64_t size) const;

private:
    NameTree(std::vector<std::byte> block, bool matchCase)
        : _block(std::move(block)), _matchCase(matchCase) {}

    bool _addChildren(size_t parent, Layout layout, std::byte const* lastTerminator);
    bool _isBefore(std::string_view left, std::string_view right) const;

    std::vector<std::byte> _block;
    /// Breadth first, so that the children of a node lie together.
    std::vector<Node> _nodes;
    bool _matchCase;
};

} // namespace fs::async

/*
 * Loads a stored folder tree into a flat array of nodes that point into the block, and looks names
 * up in it. `load` begins with the root record and has `_addChildren` append the children of one
 * node after another, checking pointers, counts and names on the way, so that lookups need not.
 * `findChild` searches by halves, so the children of a folder have to be in name order.
 */
#include "fs/async/NameTree.h"

#include "cstl/Unaligned.h"
#include "fs/RelocatableBlock.h"
#include "fs/async/Path.h"
#include "str/CString.h"

namespace fs::async {

uint32_t NameTree::Node::field(uint32_t offset) const {
    return cstl::loadUnaligned<uint32_t>(record + offset);
}

std::optional<NameTree> NameTree::load(std::vector<std::byte> block, Layout layout, bool matchCase) {
    // The block moves into the tree before any node points into it. Moving a vector hands over its
    // storage, so the nodes stay valid when the tree itself is moved.
    NameTree tree(std::move(block), matchCase);
    cstl::Bytes const rootRecord = RelocatableBlock(tree._block).root().readBytes(layout.recordSize);
    if (rootRecord.empty()) {
        return std::nullopt;
    }
    // A name is terminated if it starts no later than the block's last zero byte.
    size_t const lastZero = cstl::asText(tree._block).rfind('\0');
    std::byte const* const lastTerminator =
        tree._block.data() + (lastZero == std::string_view::npos ? 0 : lastZero);

    tree._nodes.push_back({"", rootRecord.data()});
    // The array grows while the loop runs, hence the index: new children queue up behind the nodes
    // still waiting, and the loop ends once no node adds more.
    for (size_t i = 0; i < tree._nodes.size(); ++i) {
        if (!tree._addChildren(i, layout, lastTerminator)) {
            return std::nullopt;
        }
    }
    return tree;
}

bool NameTree::_addChildren(size_t parent, Layout layout, std::byte const* lastTerminator) {
    uint32_t const count = _nodes[parent].field(layout.childCountOffset);
    if (count == 0) {
        return true;
    }
    uint32_t const pointer = _nodes[parent].field(layout.childCountOffset + sizeof(count));
    // The product is taken in 64 bits: 0x10000000 records of 32 bytes make 0x200000000, which 32
    // bits would turn into 0.
    auto const records = resolve(pointer, uint64_t{count} * layout.recordSize);
    // More nodes than the block has room for means that some are reached twice, as in a cycle.
    size_t const first = _nodes.size();
    // A block of 1000 bytes with records of 20 has room for 50 nodes, the root included, so a
    // group that would bring the total to 51 is refused.
    if (!records || first + count > _block.size() / layout.recordSize) {
        return false;
    }
    _nodes[parent].firstChild = static_cast<uint32_t>(first);
    _nodes[parent].childCount = count;

    for (size_t i = 0; i < count; ++i) {
        Node child{nullptr, records->data() + i * layout.recordSize};
        auto const name = resolve(child.field(0), 1);
        // The last test matters when the block has no zero byte at all, since `lastTerminator`
        // then stands at the block's first byte.
        if (!name || name->data() > lastTerminator || *lastTerminator != std::byte{0}) {
            return false;
        }
        child.name = cstl::asText(*name).data();
        // No path leads to a longer name, and comparing many of them would take for ever.
        if (strnlen(child.name, pathCapacity) == pathCapacity) {
            return false;
        }
        _nodes.push_back(child);
    }
    // With case matched, the stored order is kept and must already be by byte value. Otherwise it
    // has to change: "B" precedes "a" by bytes but follows it here. Being stable, the sort leaves
    // names that differ only in case in stored order, and `findChild` returns the first of them.
    if (!_matchCase) {
        std::stable_sort(_nodes.begin() + first, _nodes.end(),
                         [this](Node const& a, Node const& b) { return _isBefore(a.name, b.name); });
    }
    return true;
}

NameTree::Node const* NameTree::findChild(Node const& folder, std::string_view name) const {
    auto const children = nodes().subspan(folder.firstChild, folder.childCount);
    auto const child =
        std::ranges::partition_point(children, [&](Node const& node) { return _isBefore(node.name, name); });
    // The child found is the first that is not before `name`. If `name` is not before it either,
    // the two are equal.
    return child == children.end() || _isBefore(name, child->name) ? nullptr : &*child;
}

NameTree::Node const* NameTree::find(Node const& folder, std::string_view path) const {
    Node const* node = &folder;
    // `start` may equal the length, so "a/" looks up "a" and then an empty name, and an empty path
    // looks for a child with an empty name, not for `folder` itself.
    for (size_t start = 0; node && start <= path.size();) {
        size_t const end = std::min(path.find('/', start), path.size());
        node = findChild(*node, path.substr(start, end - start));
        start = end + 1;
    }
    return node;
}

std::optional<cstl::Bytes> NameTree::resolve(uint32_t pointer, uint64_t size) const {
    cstl::ByteReader reader = RelocatableBlock(_block).follow(pointer);
    cstl::Bytes const bytes = reader.readBytes(size);
    return reader.ok() ? std::optional(bytes) : std::nullopt;
}

bool NameTree::_isBefore(std::string_view left, std::string_view right) const {
    return _matchCase ? left < right
                      : std::ranges::lexicographical_compare(left, right, {}, str::toLower, str::toLower);
}

} // namespace fs::async

/*
 * Checks and prints names that are linked to their parents.
 */
#include "sound2/data/NodePathNode.h"

#include "datacompile/AutoRegister.h"
#include "ovs/OStream.h"

DATACOMPILE_REGISTER(sound2::NodePathNode);

namespace sound2 {

bool NodePathNode::_Validator() const {
    // A path this deep is a cycle.
    constexpr int maxDepth = 1024;
    NodePathNode const* node = this;
    for (int depth = 0; node && depth < maxDepth; ++depth) {
        node = node->parentPath;
    }
    // The walk ends at null for a proper path; a node left over after 1024 steps means that the
    // path is too deep.
    return name && !node;
}

ovs::OSTREAM_BASE& operator<<(ovs::OSTREAM_BASE& stream, NodePathNode const& path) {
    if (path.parentPath) {
        // Recursion writes the root first, and ends only because `_Validator` rules out cycles.
        stream << *path.parentPath << "/";
    }
    return stream << path.name;
}

} // namespace sound2

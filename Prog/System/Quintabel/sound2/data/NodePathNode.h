#pragma once

#include "datacompile/Input.h"

namespace ovs {
class OSTREAM_BASE;
}

namespace sound2 {

/// A name in the project's tree of names.
struct NodePathNode {
    explicit NodePathNode(datacompile::Input& in) {
        in.relocate(parentPath);
        in.relocateString(name);
        in.record(this);
    }

    bool _Validator() const;

    NodePathNode const* parentPath;
    char const* name;
};

IMAGE_LAYOUT(NodePathNode, 8, (name, 4));

/// Writes the whole path, such as "Root/Sfx/Hit".
ovs::OSTREAM_BASE& operator<<(ovs::OSTREAM_BASE& stream, NodePathNode const& path);

} // namespace sound2

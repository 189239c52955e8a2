#pragma once

#include "anim/reader/ReadContext.h"

#include <pugixml.hpp>

namespace anim {

class NetworkReader;

/// Builds the nodes of one kind from their elements.
class INodeReader {
public:
    virtual ~INodeReader() = default;

    /// Null, with the reason logged and nothing left behind, when the element won't do.
    virtual std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                                       ReadContext const& context) = 0;

    /// The "type" of its elements.
    virtual char const* typeName() const = 0;
};

} // namespace anim

#pragma once

#include "anim/reader/INodeReader.h"

namespace anim {

/// Turns a list of the names to keep, or to drop, into a mask in the target's order.
class FilterNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "Filter"; }
};

} // namespace anim

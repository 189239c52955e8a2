/*
 * Declares the readers that turn an XML element into a blend node, and that return null when a
 * required setting or an input can't be read.
 */
#pragma once

#include "anim/reader/INodeReader.h"

// The readers of the nodes with two inputs.
namespace anim {

class Blend2NodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "Blend2"; }
};

// Unlike the plain blend, it needs an EventName and two animation inputs.
class Blend2MatchEventsNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "Blend2MatchEvents"; }
};

} // namespace anim

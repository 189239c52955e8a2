/*
 * Declares the node reader for the type name "RandomContainer" and the largest number of children
 * that it accepts in one element.
 */
#pragma once

#include "anim/reader/INodeReader.h"

namespace anim {

class RandomContainerNodeReader final : public INodeReader {
public:
    static constexpr size_t maxEntries = 128;

    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "RandomContainer"; }
};

} // namespace anim

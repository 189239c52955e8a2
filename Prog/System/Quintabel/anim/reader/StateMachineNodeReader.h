#pragma once

#include "anim/reader/INodeReader.h"

namespace anim {

/// Groups and links exist only in the description: a transition between groups becomes one for each pair of
/// their states, and a group's events go to each of its states.
class StateMachineNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "StateMachine"; }
};

} // namespace anim

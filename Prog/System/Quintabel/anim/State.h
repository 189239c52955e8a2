#pragma once

#include "anim/EventOwner.h"
#include "anim/Node.h"
#include "anim/Transition.h"

namespace anim {

struct FiredEvent;

/// One state of a machine, with what it plays and the transitions that leave it.
class State final : public EventOwner, public cstl::ExclusiveBidirectionalList<State>::Item {
public:
    /// Copies the name.
    State(char const* stateName, std::unique_ptr<Node> stateNode);
    explicit State(datacompile::Input& in);
    State(State const& source, datainstance::PointerTranslator& translator);
    ~State() override;

    void destroyMembers(datainstance::PointerTranslator& translator);

    /// Enables the transitions that wait for no event or for one of these, and disables the rest.
    void updateEnabledTransitions(std::span<FiredEvent const> events);

    /// Image hook.
    bool _Validator() const;

    char const* name;
    /// Null for a state that holds the pose it was entered with.
    Node* node;
    cstl::ExclusiveBidirectionalList<Transition> transitions;
};

IMAGE_LAYOUT(State, 40, (name, 20), (node, 24), (transitions, 28));

} // namespace anim

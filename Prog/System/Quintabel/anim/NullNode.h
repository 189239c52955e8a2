#pragma once

#include "anim/EventOwner.h"
#include "anim/Node.h"
#include "cstl/StringF.h"

namespace anim {

/// Animates nothing, and reports its spanning events for as long as its branch is played.
class NullNode final : public Node, public EventOwner {
public:
    /// With one spanning event of that name.
    explicit NullNode(char const* name);
    explicit NullNode(datacompile::Input& in);
    NullNode(NullNode const& source, datainstance::PointerTranslator& translator);

    rtti::TypeId typeId() const override { return rtti::typeId<NullNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override {}
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    cstl::StringF<64> id;
};

IMAGE_LAYOUT(NullNode, 80, (eventList, 8), (id, 16));

} // namespace anim

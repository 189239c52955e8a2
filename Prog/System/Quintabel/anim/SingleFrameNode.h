#pragma once

#include "anim/Accessor.h"
#include "anim/Node.h"

namespace anim {

class Clip;
struct NodeMapping;

/// Holds a clip still at one point, such as an aim that a parameter drives. It owns neither clip nor mapping.
class SingleFrameNode final : public Node {
public:
    SingleFrameNode(Clip const* source, NodeMapping const* sourceMapping, Accessor<float> const& fraction)
        : clip(source), mapping(sourceMapping), frameTime(fraction) {}
    explicit SingleFrameNode(datacompile::Input& in);
    SingleFrameNode(SingleFrameNode const& source, datainstance::PointerTranslator& translator);

    rtti::TypeId typeId() const override { return rtti::typeId<SingleFrameNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override {}
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Null gives an empty pose.
    Clip const* clip;
    NodeMapping const* mapping;
    /// A fraction of the clip's duration.
    Accessor<float> frameTime;
};

IMAGE_LAYOUT(SingleFrameNode, 28, (clip, 4), (mapping, 8), (frameTime, 12));

} // namespace anim

#pragma once

#include "anim/Accessor.h"
#include "anim/BlendMode.h"
#include "anim/Node.h"

namespace anim {

/// Which inputs of a blend show in its result. The others still advance, but push nothing.
struct BlendShares {
    BlendShares(float weight, BlendMode mode);

    bool showsFirst;
    bool showsSecond;
};

/// Blends the poses of two nodes.
class Blend2Node final : public Node {
public:
    /// Neither input may be null.
    Blend2Node(std::unique_ptr<Node> first, std::unique_ptr<Node> second, Accessor<float> const& blendWeight,
               BlendMode blendMode = BlendMode::BLEND);
    explicit Blend2Node(datacompile::Input& in);
    Blend2Node(Blend2Node const& source, datainstance::PointerTranslator& translator);
    ~Blend2Node() override;

    rtti::TypeId typeId() const override { return rtti::typeId<Blend2Node>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override;
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Image hook.
    bool _Validator() const { return input1 && input2; }

    Node* input1;
    Node* input2;
    Accessor<float> weight;
    BlendMode mode;

private:
    void _forEachChild(ChildAction const& action) const override;
};

IMAGE_LAYOUT(Blend2Node, 32, (input1, 4), (input2, 8), (weight, 12), (mode, 28));

} // namespace anim

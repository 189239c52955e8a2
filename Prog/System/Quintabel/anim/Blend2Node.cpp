/*
 * Evaluates two child nodes and joins their poses with one blend operation. The children push
 * first, in order, and the blend follows, so it finds both poses in the queue before it.
 * BlendShares decides beforehand which of them can be seen, which saves the operations of a hidden
 * one without stopping its time or its events.
 */
#include "anim/Blend2Node.h"

#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "anim/Playback.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::Blend2Node);

namespace anim {

// Only a plain blend at weight 1 hides the first input; when adding or subtracting, it remains the
// base at any weight. A weight near 0 hides the second in every mode. A NaN weight hides neither,
// as both comparisons fail.
BlendShares::BlendShares(float weight, BlendMode mode)
    : showsFirst(!(mode == BlendMode::BLEND && std::abs(1 - weight) < tolerance)),
      showsSecond(!(std::abs(weight) < tolerance)) {}

Blend2Node::Blend2Node(std::unique_ptr<Node> first, std::unique_ptr<Node> second,
                       Accessor<float> const& blendWeight, BlendMode blendMode)
    : input1(first.release()), input2(second.release()), weight(blendWeight), mode(blendMode) {}

Blend2Node::Blend2Node(datacompile::Input& in) : Node(in), weight(in) {
    in.relocate(input1);
    in.relocate(input2);
    in.record(this);
}

Blend2Node::Blend2Node(Blend2Node const& source, datainstance::PointerTranslator& translator)
    : input1(datainstance::cloneRef(source.input1, translator)),
      input2(datainstance::cloneRef(source.input2, translator)),
      weight(source.weight, translator),
      mode(source.mode) {}

Blend2Node::~Blend2Node() {
    delete input1;
    delete input2;
}

Node* Blend2Node::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void Blend2Node::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(input1, translator);
    datainstance::destroyRef(input2, translator);
    weight.destroyMembers(translator);
}

void Blend2Node::reset() {
    input1->reset();
    input2->reset();
}

void Blend2Node::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    // Read once, so that the choice of inputs and the pushed blend use the same weight.
    float const share = weight.get();
    auto const [showsFirst, showsSecond] = BlendShares(share, mode);
    input1->evaluate(showsFirst ? queue : nullptr, events, dt);
    input2->evaluate(showsSecond ? queue : nullptr, events, dt);
    // With one input hidden, the other's pose is already the result, and a blend would lack an
    // operand.
    if (queue && showsFirst && showsSecond) {
        queue->pushBlend(share, mode);
    }
}

void Blend2Node::accept(NodeVisitor& visitor) {
    visitor.visitBlend2Node(*this);
}

void Blend2Node::_forEachChild(ChildAction const& action) const {
    action(input1);
    action(input2);
}

} // namespace anim

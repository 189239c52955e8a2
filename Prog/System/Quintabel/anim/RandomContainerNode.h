#pragma once

#include "anim/Node.h"
#include "cstl/ArrayRuntime.h"

namespace anim {

/// Plays one of its children, drawn anew by every reset. Before the first, its pose is empty.
class RandomContainerNode final : public Node {
public:
    struct Entry {
        Entry() : node(nullptr), probability(0) {}
        explicit Entry(datacompile::Input& in);

        /// Image hook.
        bool _Validator() const { return node != nullptr; }

        Node* node;
        float probability;
    };

    /// A child, and its chance relative to the others.
    struct Choice {
        std::unique_ptr<Node> node;
        float weight;
    };

    /// Takes the nodes out of `choices`.
    explicit RandomContainerNode(std::span<Choice> choices);
    explicit RandomContainerNode(datacompile::Input& in);
    RandomContainerNode(RandomContainerNode const& source, datainstance::PointerTranslator& translator);
    ~RandomContainerNode() override;

    rtti::TypeId typeId() const override { return rtti::typeId<RandomContainerNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override;
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    cstl::ArrayRuntime<Entry> entries;
    Node* current = nullptr;

private:
    void _forEachChild(ChildAction const& action) const override;
};

IMAGE_LAYOUT(RandomContainerNode, 16, (entries, 4), (current, 12));
IMAGE_LAYOUT(RandomContainerNode::Entry, 8, (node, 0), (probability, 4));

} // namespace anim

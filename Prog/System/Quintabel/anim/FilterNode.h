#pragma once

#include "anim/Node.h"
#include "cstl/BitSet.h"

#include <memory>

namespace anim {

/// The channels that a filter keeps: one bit for each bone of the target, then one for each extra channel.
struct FilterData {
    /// Keeps nothing yet.
    explicit FilterData(uint32_t channelCount) : mask(channelCount) {}
    explicit FilterData(datacompile::Input& in);

    cstl::BitSet mask;
};

IMAGE_LAYOUT(FilterData, 12);

/// Unsets some channels of its input, which under a blend then moves only a part of the skeleton.
class FilterNode final : public Node {
public:
    /// Neither may be null.
    FilterNode(std::unique_ptr<Node> child, std::unique_ptr<FilterData> channels)
        : input(child.release()), filter(channels.release()) {}
    explicit FilterNode(datacompile::Input& in);
    FilterNode(FilterNode const& source, datainstance::PointerTranslator& translator);
    ~FilterNode() override;

    rtti::TypeId typeId() const override { return rtti::typeId<FilterNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override { input->reset(); }
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Image hook.
    bool _Validator() const { return input && filter; }

    Node* input;
    FilterData* filter;

private:
    void _forEachChild(ChildAction const& action) const override { action(input); }
};

IMAGE_LAYOUT(FilterNode, 12, (input, 4), (filter, 8));

} // namespace anim

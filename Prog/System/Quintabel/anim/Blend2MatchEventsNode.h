#pragma once

#include "anim/AnimationNode.h"
#include "anim/BlendMode.h"

#include <optional>

namespace anim {

/// Blends two clips, warping their speeds so that both pass the marks of one event together: the footfalls of
/// a walk and a run, say. When that cannot go on, both play freely until the next reset.
class Blend2MatchEventsNode final : public Node {
public:
    /// One input and where it stands among its marks: the starts of the event's segments or, when it plays
    /// backward, their ends.
    struct Animation {
        Animation(std::unique_ptr<AnimationNode> input, std::string_view eventName);
        explicit Animation(datacompile::Input& in);
        Animation(Animation const& source, datainstance::PointerTranslator& translator);

        /// Finds the clip's event and those of its segments that lie in the node's range.
        void init(AnimationNode& input, std::string_view eventName);

        /// Puts the node on its first mark.
        void reset();

        /// How long the node needs to its next mark at its own rate; nothing when it will never get there.
        std::optional<float> timeToMatch() const;

        /// Plays on to the next mark. False when that was the last one.
        bool stepToMark(FiredEvents& events);

        AnimationNode* node;
        /// The clip's; may be null.
        Event const* event;
        int32_t firstSegment;
        int32_t lastSegment;
        int32_t segment;
        int32_t nextSegment;
        /// The warp of the latest step, for information.
        float speed;

    private:
        bool _hasMarks() const;
        float _markOf(int32_t index) const;
        /// Where the node stands once it has arrived. A loop that is at its end is at its start.
        float _nextMark() const;
    };

    /// Neither input may be null.
    Blend2MatchEventsNode(std::unique_ptr<AnimationNode> first, std::unique_ptr<AnimationNode> second,
                          Accessor<float> const& blendWeight, std::string_view eventName,
                          BlendMode blendMode = BlendMode::BLEND);
    explicit Blend2MatchEventsNode(datacompile::Input& in);
    Blend2MatchEventsNode(Blend2MatchEventsNode const& source, datainstance::PointerTranslator& translator);
    ~Blend2MatchEventsNode() override;

    rtti::TypeId typeId() const override { return rtti::typeId<Blend2MatchEventsNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override;
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Image hook.
    bool _Validator() const { return animation1.node && animation2.node; }

    Animation animation1;
    Animation animation2;
    Accessor<float> weight;
    /// Set once matching has stopped.
    uint8_t finished;
    BlendMode mode;

private:
    struct Progress;

    void _forEachChild(ChildAction const& action) const override;
    /// Plays up to the next mark, or as far as the step goes. False when matching cannot go on.
    bool _playToNextMark(FiredEvents& events, Progress& progress);
    void _push(OperationQueue& queue, Progress const& progress) const;
};

IMAGE_LAYOUT(Blend2MatchEventsNode, 84, (animation1, 4), (animation2, 32), (weight, 60), (finished, 76),
             (mode, 80));
IMAGE_LAYOUT(Blend2MatchEventsNode::Animation, 28, (node, 0), (event, 4), (firstSegment, 8),
             (lastSegment, 12), (segment, 16), (nextSegment, 20), (speed, 24));

} // namespace anim

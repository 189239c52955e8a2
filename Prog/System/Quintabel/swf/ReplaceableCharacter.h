#pragma once

#include "cstl/BidirectionalList.h"
#include "swf/Charaster.h"

namespace gfx::tex {
class Texture;
}

namespace swf {

/// Stands in for a movie whose picture scripts may exchange. A replacement changes the movie's data, so it
/// shows in all instances until the file is unloaded. It reaches only the shapes that the movie places
/// itself, and those can no longer be hit.
class ReplaceableCharacter final : public Charaster {
public:
    /// A shape of the file, and the one that is placed instead.
    struct Pair final {
        Pair(Shape* placed, Shape* replacement) : placed(placed), replacement(replacement) {}
        explicit Pair(datacompile::Input& in);
        virtual ~Pair() = default;

        Shape* placed;
        Shape* replacement;
    };

    explicit ReplaceableCharacter(datacompile::Input& in);

    /// Both are for the UI thread. A failure is logged and changes nothing. The first loads the file, and
    /// blocks.
    bool replaceTexture(char const* fileName);
    /// The texture stays the caller's; once it is destroyed, the shapes are drawn without one.
    bool replaceTexture(gfx::tex::Texture* texture);

    uint32_t allocateState(uint32_t offset) override { return target->allocateState(offset); }
    void initState(StateBlock state) const override { target->initState(state); }
    void releaseState(StateBlock state) const override { target->releaseState(state); }
    void render(StateBlock state, RenderContext const& context) const override {
        target->render(state, context);
    }
    Charaster* findByName(char const* wanted) override { return target->findByName(wanted); }
    Movie* asMovie() override { return target->asMovie(); }
    Shape* asShape() override { return target->asShape(); }
    Text* asText() override { return target->asText(); }
    Sound* asSound() override { return target->asSound(); }
    Charaster* resolve() override { return target; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<ReplaceableCharacter>; }

    /// Image hook.
    void _Destructor();

    Charaster* target;

private:
    struct Replacement;
    class ReplacedShape;

    /// Makes the target's placements show `_replacement`.
    bool _replaceShapes();
    /// Makes sure that there is a pair for the shape. False when memory has run out.
    bool _addPairFor(Shape& shape);
    Shape* _findReplacement(Shape const* shape) const;

    cstl::BidirectionalList<Pair> _pairs;
    /// Owned. It exists before the first pair does.
    Replacement* _replacement;
};
IMAGE_LAYOUT(ReplaceableCharacter::Pair, 12, (placed, 4), (replacement, 8));

} // namespace swf

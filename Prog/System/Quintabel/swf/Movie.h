#pragma once

#include "swf/Charaster.h"
#include "swf/Geometry.h"
#include "swf/Playback.h"

#include <span>

namespace swf {

/// One placement of a character in a frame.
struct RenderChar {
    explicit RenderChar(datacompile::Input& in);

    /// Is drawn over this one.
    RenderChar* next;
    /// Null for none.
    Matrix const* matrix;
    ColorTransform const* colorTransform;
    Charaster* character;
};
IMAGE_LAYOUT(RenderChar, 16, (matrix, 4), (colorTransform, 8), (character, 12));

struct Frame {
    explicit Frame(datacompile::Input& in);

    /// Calls `visit(RenderChar&)` in drawing order.
    template <class Visit>
    void forEachPlacement(Visit&& visit) const {
        for (RenderChar* placement = first; placement; placement = placement->next) {
            visit(*placement);
        }
    }

    /// Both may be null.
    char const* label;
    RenderChar* first;
};
IMAGE_LAYOUT(Frame, 8, (first, 4));

/// A timeline: at least one frame, each a list of placed characters.
class Movie final : public Charaster {
public:
    /// Wherever a range is given. Any other frame that the movie doesn't have also stands for the last.
    static constexpr int lastFrame = -1;
    static constexpr int thisFrame = -2;
    static constexpr int noFrame = -1;

    static constexpr uint32_t stateSize = 32;
    static_assert(sizeof(Playback) <= stateSize);

    explicit Movie(datacompile::Input& in);

    uint32_t allocateState(uint32_t offset) override {
        return _allocateState(stateOffset, offset, stateSize);
    }
    void initState(StateBlock state) const override;
    void releaseState(StateBlock state) const override;
    void render(StateBlock state, RenderContext const& context) const override;
    Charaster* findByName(char const* wanted) override;
    Movie* asMovie() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<Movie>; }

    Playback& playback(StateBlock state) const { return state.at<Playback>(stateOffset); }
    /// The index that one end of a range stands for.
    uint32_t resolveFrame(StateBlock state, int frame) const;
    /// Goes to `from`. A range of one frame plays only when it is cycled. Gives the new `playCount`.
    uint32_t play(StateBlock state, int from, int to, bool cycled);
    /// Also advances the movies in the frame that is reached, whether or not this one plays.
    void advance(StateBlock state, float seconds) const;

    std::span<Frame const> getFrames() const { return {frames, frameCount}; }
    /// The first frame with this label, or `noFrame`.
    int getFrameByLabel(char const* label) const;

    /// Calls `visit(RenderChar&)` for the placements of all frames. It doesn't enter the movies among them.
    template <class Visit>
    void forEachPlacement(Visit&& visit) const {
        for (Frame const& frame : getFrames()) {
            frame.forEachPlacement(visit);
        }
    }

    /// In seconds.
    float frameDuration;
    uint32_t stateOffset;
    uint32_t frameCount;
    Frame* frames;
    /// The play requests of all instances together.
    uint32_t playCount;
};
IMAGE_LAYOUT(Movie, 28, (frameDuration, 8), (stateOffset, 12), (frameCount, 16), (frames, 20),
             (playCount, 24));

} // namespace swf

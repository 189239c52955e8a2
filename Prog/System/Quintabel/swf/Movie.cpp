/*
 * Runs timelines built from compiled data: a movie sets up, draws, advances and releases the
 * characters that its frames place. What differs between instances lives in a `StateBlock` at the
 * movie's `stateOffset`, while `playCount` counts for all of them. Setting up and releasing go
 * through the placements of all frames, but `render` and `advance` follow only the current one.
 * `initState` must come before playing, as it gives the state its frame duration.
 */
#include "swf/Movie.h"

#include "datacompile/AutoRegister.h"
#include "rend/FastHUDRenderer.h"
#include "swf/RenderContext.h"

#include <cstring>

DATACOMPILE_REGISTER(swf::Matrix);
DATACOMPILE_REGISTER(swf::ColorTransform);
DATACOMPILE_REGISTER(swf::RenderChar);
DATACOMPILE_REGISTER(swf::Frame);
DATACOMPILE_REGISTER(swf::Movie);

namespace swf {
namespace {

// Brings the stored numbers to floats, so that a multiplier of `multiplierOne` becomes 1.
void pushColorTransform(rend::FastHUDRenderer& hud, ColorTransform const& transform) {
    float multipliers[4];
    float addends[4];
    for (size_t channel = 0; channel < 4; ++channel) {
        multipliers[channel] = transform.multipliers[channel] * (1.0f / ColorTransform::multiplierOne);
        addends[channel] = transform.addends[channel] * (1.0f / ColorTransform::addendOne);
    }
    hud.pushColorTransform(multipliers, addends);
}

} // namespace

RenderChar::RenderChar(datacompile::Input& in) {
    in.relocate(next);
    in.relocate(matrix);
    in.relocate(colorTransform);
    in.relocate(character);
    in.record(this);
}

Frame::Frame(datacompile::Input& in) {
    in.relocateString(label);
    in.relocate(first);
    in.record(this);
}

Movie::Movie(datacompile::Input& in) : Charaster(in), playCount(0) {
    in.relocateArray(frames, frameCount);
    in.record(this);
}

void Movie::initState(StateBlock state) const {
    // A movie placed in several frames is reached once for each placement; only the first visit
    // may do the work.
    if (playback(state).isInitialised) {
        return;
    }
    playback(state) = {};
    playback(state).frameDuration = frameDuration;
    playback(state).isInitialised = true;
    forEachPlacement([state](RenderChar const& placement) { placement.character->initState(state); });
}

void Movie::releaseState(StateBlock state) const {
    // Clearing the flag in the same step keeps later placements of this movie from releasing
    // twice.
    if (std::exchange(playback(state).isInitialised, false)) {
        forEachPlacement([state](RenderChar const& placement) { placement.character->releaseState(state); });
    }
}

void Movie::render(StateBlock state, RenderContext const& context) const {
    RenderContext inner = context;
    frames[playback(state).frame].forEachPlacement([&](RenderChar const& placement) {
        // Starts from the caller's transform each time, so that one placement's matrix doesn't
        // carry over to the next.
        inner.transform = placement.matrix ? context.transform * *placement.matrix : context.transform;
        bool const changesColors = *placement.colorTransform != unchangedColors;
        if (changesColors) {
            pushColorTransform(context.hud, *placement.colorTransform);
        }
        placement.character->render(state, inner);
        if (changesColors) {
            context.hud.popColorTransform();
        }
    });
}

Charaster* Movie::findByName(char const* wanted) {
    Charaster* found = Charaster::findByName(wanted);
    forEachPlacement([&](RenderChar const& placement) {
        // The walk can't be cut short, so this keeps the first match.
        if (!found) {
            found = placement.character->findByName(wanted);
        }
    });
    return found;
}

uint32_t Movie::resolveFrame(StateBlock state, int frame) const {
    // -2 must be asked for first, as the cast would make it a huge number. With 10 frames, -1
    // becomes 4294967295 and is cut to 9.
    return frame == thisFrame ? playback(state).frame
                              : std::min(static_cast<uint32_t>(frame), frameCount - 1);
}

uint32_t Movie::play(StateBlock state, int from, int to, bool cycled) {
    Playback& now = playback(state);
    // Both ends are resolved before `frame` changes, since either may be -2. At frame 3, a range
    // from 0 to -2 is 0 to 3.
    now.from = resolveFrame(state, from);
    now.to = resolveFrame(state, to);
    now.frame = now.from;
    now.time = 0;
    now.isCycled = cycled;
    now.isPlaying = cycled || now.from != now.to;
    return ++playCount;
}

void Movie::advance(StateBlock state, float seconds) const {
    playback(state).advance(seconds);
    frames[playback(state).frame].forEachPlacement([=](RenderChar const& placement) {
        if (Movie const* const child = placement.character->asMovie()) {
            child->advance(state, seconds);
        }
    });
}

int Movie::getFrameByLabel(char const* label) const {
    for (uint32_t index = 0; label && index < frameCount; ++index) {
        if (frames[index].label && std::strcmp(frames[index].label, label) == 0) {
            return static_cast<int>(index);
        }
    }
    return noFrame;
}

} // namespace swf

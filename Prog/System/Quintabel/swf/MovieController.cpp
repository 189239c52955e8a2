/*
 * Starts, stops and moves a timeline for one instance, and tells a listener how that goes. A play
 * first detaches and informs the old listener, then attaches and informs the new one, and only
 * then sets the range in the movie's playback state. Handlers run in the middle of this and may
 * play, stop or destroy the instance, so requests are numbered and `_raise` reports whether the
 * controller still exists; after a false, nothing of it may be touched. Playback is read and
 * changed under `PlayerLock`, which nested calls take again.
 */
#include "swf/MovieController.h"

#include "math/RandGen.h"
#include "ovs/Log.h"
#include "swf/FlashInstance.h"
#include "swf/LogChannel.h"
#include "swf/Movie.h"
#include "swf/PlayerLock.h"
#include "swf/Shape.h"
#include "swf/ThreadSafeMovieControllerListener.h"

#include <cmath>

namespace swf {
namespace {

template <class Visit>
void forEachShape(Frame const& frame, Visit visit) {
    frame.forEachPlacement([&](RenderChar const& placement) {
        if (Shape const* const shape = placement.character->asShape()) {
            visit(*shape);
        }
    });
}

// A shape placed in several frames is visited once per placement, so visitors must bear
// repetition.
template <class Visit>
void forEachShape(Movie const& movie, Visit visit) {
    for (Frame const& frame : movie.getFrames()) {
        forEachShape(frame, visit);
    }
}

} // namespace

Movie& MovieController::movie() const {
    return *_data->movie;
}

cstl::RefPtr<InstanceLife> const& MovieController::getInstanceLife() const {
    return _instance->_life;
}

char const* MovieController::name() const {
    return movie().name;
}

char const* MovieController::path() const {
    return _data->path;
}

// The listener is forgotten before an event goes out, so it hears of one ending at the most.
MovieControllerListener* MovieController::_detachListener() {
    if (_listener) {
        _instance->_playingControllers.erase(*this);
        _listener->_controllers.erase(*this);
    }
    return std::exchange(_listener, nullptr);
}

bool MovieController::_raise(MovieControllerListener* listener, MovieEvent event) {
    if (!listener) {
        return true;
    }
    cstl::WeakPtr<MovieController> const self = this;
    if (ThreadSafeMovieControllerListener::isBoundThread()) {
        PlayerLock::Pause const pause;
        listener->handleEvent(this, event);
    } else {
        // The lock keeps the UI thread from destroying the listener meanwhile.
        listener->handleEvent(this, event);
    }
    // The handler may have destroyed this controller, so only the local weak pointer can be asked.
    return self.get() != nullptr;
}

bool MovieController::_raiseGivingWay(MovieControllerListener* listener, MovieEvent event) {
    _givesWay = true;
    bool const isAlive = _raise(listener, event);
    // Otherwise the flag has gone with the controller and can't be reset.
    if (isAlive) {
        _givesWay = false;
    }
    return isAlive;
}

void MovieController::_raiseLate(MovieControllerListener* listener, MovieEvent event, uint32_t request) {
    PlayerLock const lock;
    // No play has come since. If the play was 5 and a stop 6, the event for 5 is delivered and
    // `stop` follows, which ends whatever the handler started. After a play 7, the branch below is
    // taken instead.
    if (request >= _latestPlay) {
        // Read beforehand, because a play in the handler raises the count as well.
        bool const isStopped = request != _latestRequest;
        if (_raise(listener, event) && isStopped) {
            stop();
        }
        return;
    }
    // A copy, so that the later play goes on from here wherever the handler moved the frame.
    Playback const present = movie().playback(_state);
    if (_raiseGivingWay(listener, event)) {
        movie().playback(_state) = present;
    }
}

bool MovieController::_play(int from, int to, bool cycled, MovieControllerListener* listener) {
    // No number, no listener and no event: the request that interrupts this timeline has the last
    // word on its range.
    if (_givesWay) {
        movie().play(_state, from, to, cycled);
        return true;
    }
    uint32_t const request = _latestPlay = ++_latestRequest;
    // The one before it may destroy it.
    cstl::WeakPtr<MovieControllerListener> const next = listener;
    if (!_raiseGivingWay(_detachListener(), MovieEvent_AnimationInterrupted)) {
        return false;
    }
    if (next) {
        _listener = next.get();
        _listener->_controllers.push_back(*this);
    }
    // The order matters, as the count can't be read once the controller is gone. If this play is 4
    // and the handler stops it, the count is 5, and the range stays unset.
    if (!_raise(_listener, MovieEvent_AnimationStarted) || request != _latestRequest) {
        return false;
    }
    // -2 is resolved here, so it means the frame that the handlers have left.
    movie().play(_state, from, to, cycled);
    // Only now, or the render thread could find the movie standing during the events, and report it as
    // stopped.
    if (_listener) {
        _instance->_playingControllers.push_back(*this);
    }
    return true;
}

uint32_t MovieController::play(int from, int to, bool cycled, MovieControllerListener* listener) {
    PlayerLock const lock;
    return _play(from, to, cycled, listener) ? movie().playCount : 0;
}

void MovieController::continuePlay(int from, int to, bool cycled, MovieControllerListener* listener) {
    PlayerLock const lock;
    Playback const before = movie().playback(_state);
    if (_play(from, to, cycled, listener)) {
        movie().playback(_state).frame = before.frame;
        movie().playback(_state).time = before.time;
    }
}

void MovieController::playRandomly(int from, int to, bool cycled, MovieControllerListener* listener) {
    PlayerLock const lock;
    if (_play(from, to, cycled, listener)) {
        Playback& playback = movie().playback(_state);
        auto const [low, high] = std::minmax(playback.from, playback.to);
        // Also works for a range that runs backwards: for 8 to 5, a random 10 gives 5 + 10 % 4 =
        // 7.
        playback.frame = low + math::RandGen::getGlobal().getUInt32() % (high - low + 1);
    }
}

void MovieController::playLabels(char const* from, char const* to, bool cycled,
                                 MovieControllerListener* listener) {
    // Without this, a null label would give -1 and so stand for the last frame.
    if (from && to) {
        play(getFrameByLabel(from), getFrameByLabel(to), cycled, listener);
    }
}

void MovieController::continuePlayLabels(char const* from, char const* to, bool cycled,
                                         MovieControllerListener* listener) {
    if (from && to) {
        continuePlay(getFrameByLabel(from), getFrameByLabel(to), cycled, listener);
    }
}

void MovieController::stop() {
    PlayerLock const lock;
    if (!_givesWay && !_isStopping) {
        // Tells a `_play` that is still raising its events to give up.
        ++_latestRequest;
        _isStopping = true;
        if (!_raise(_detachListener(), MovieEvent_AnimationInterrupted)) {
            return;
        }
        _isStopping = false;
    }
    // After the event, so that it also halts what the handler has started. A listener attached
    // there stays, and hears of the end through `_checkStopped`.
    movie().playback(_state).isPlaying = false;
}

void MovieController::_checkStopped() {
    if (!isPlaying()) {
        _raise(_detachListener(), MovieEvent_AnimationStopped);
    }
}

bool MovieController::isPlaying() const {
    PlayerLock const lock;
    return movie().playback(_state).isPlaying;
}

bool MovieController::isCycled() const {
    PlayerLock const lock;
    return movie().playback(_state).isCycled;
}

bool MovieController::isPlayedBy(MovieControllerListener const* listener) const {
    PlayerLock const lock;
    return isPlaying() && _listener == listener;
}

int MovieController::playingDirection() const {
    PlayerLock const lock;
    return isPlaying() ? movie().playback(_state).direction() : 0;
}

uint32_t MovieController::currentFrame() const {
    PlayerLock const lock;
    return movie().playback(_state).frame;
}

void MovieController::setCurrentFrame(int frame) {
    PlayerLock const lock;
    // As unsigned, -2 is 4294967294 and falls outside like any other missing frame.
    if (frame == Movie::lastFrame || static_cast<uint32_t>(frame) < numFrames()) {
        movie().playback(_state).frame = movie().resolveFrame(_state, frame);
    }
}

uint32_t MovieController::numFrames() const {
    return movie().frameCount;
}

int MovieController::getFrameByLabel(char const* label) const {
    return movie().getFrameByLabel(label);
}

char const* MovieController::getFrameName(int frame) const {
    return static_cast<uint32_t>(frame) < numFrames() ? movie().frames[frame].label : nullptr;
}

gfx::tex::Texture* MovieController::getTextureOverride() const {
    PlayerLock const lock;
    for (Frame const& frame : movie().getFrames()) {
        // Within a frame, the topmost shape decides.
        gfx::tex::Texture* texture = nullptr;
        // Later shapes lie on top and overwrite the result, even with null.
        forEachShape(frame, [&](Shape const& shape) { texture = shape.getTextureOverride(_state); });
        if (texture) {
            return texture;
        }
    }
    return nullptr;
}

void MovieController::setTextureOverride(gfx::tex::Texture* texture) {
    PlayerLock const lock;
    forEachShape(movie(), [&](Shape const& shape) { shape.setTextureOverride(_state, texture); });
}

math::Vector2 MovieController::getMovieSize() const {
    // Inside out, so that the first vertex replaces all four sides.
    Rect box{INFINITY, -INFINITY, INFINITY, -INFINITY};
    forEachShape(movie(), [&](Shape const& shape) {
        for (Shape::SimpleShape const& list : shape.getLists()) {
            for (Shape::Vertex const& vertex : list.getVertices()) {
                box = {std::min(box.xmin, vertex.x), std::max(box.xmax, vertex.x),
                       std::min(box.ymin, vertex.y), std::max(box.ymax, vertex.y)};
            }
        }
    });
    return {box.width(), box.height()};
}

void MovieController::debugPrintFrameLabels() const {
    OVS_LOG_REPORT(playerLogChannel) << "debug print frame labels for movie controller: '" << path()
                                     << "' [0, " << numFrames() - 1 << ']';
    for (uint32_t frame = 0; frame < numFrames(); ++frame) {
        if (char const* const label = movie().frames[frame].label) {
            OVS_LOG_REPORT(playerLogChannel) << "    debug frame label: '" << label << "' [" << frame << ']';
        }
    }
}

} // namespace swf

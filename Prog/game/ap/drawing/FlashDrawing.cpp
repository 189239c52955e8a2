/*
 * Plays a movie's named animations and draws the movie around the point. The constructor starts
 * the `once` and `loop` animations, while `appear` and `disappear` play theirs with this object as
 * the listener. When one of those two stops, `handleEvent` tells the point. Each method first
 * checks for the movie, which is null if it didn't load.
 */
#include "game/ap/drawing/FlashDrawing.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "swf/FlashInstance.h"

namespace ap::drawing {
namespace {

/// Frame 0 is where a sub-movie rests, so animations leave it out.
constexpr int firstFrame = 1;
constexpr int lastFrame = -1;

} // namespace

// A leading minus means backwards: "-open" plays "open" from the last frame to the first.
// `isReversed` is declared before `path`, so it is set by the time `path` needs it.
FlashDrawing::Animation::Animation(char const* signedPath)
    : isReversed(signedPath && *signedPath == '-'), path(isReversed ? signedPath + 1 : signedPath) {}

int FlashDrawing::Animation::from() const {
    return isReversed ? lastFrame : firstFrame;
}

int FlashDrawing::Animation::to() const {
    return isReversed ? firstFrame : lastFrame;
}

FlashDrawing::FlashDrawing(char const* movie, float scale, SubMovies const& subMovies)
    : _movieName(movie),
      _scale(scale),
      _appearAnim(subMovies.appear),
      _disappearAnim(subMovies.disappear),
      _onceAnim(subMovies.once),
      _loopAnim(subMovies.loop),
      _flash(movie) {
    // Hidden from the movie manager's own drawing, since `render` draws it at the right moment.
    _flash.setHidden(true);
    if (!_movie()) {
        return;
    }
    _rewindSubMovies();
    if (subMovies.once) {
        _playWithChildren(_onceAnim, false, nullptr);
    }
    if (subMovies.loop) {
        _playWithChildren(_loopAnim, true, nullptr);
    }
}

void FlashDrawing::appear() {
    // No animation will ever stop here, so the point is told now and can move on.
    if (!_movie()) {
        _reportFinished();
        return;
    }
    _movie()->subMoviePlay(_appearAnim.path.data(), _appearAnim.from(), _appearAnim.to(), false, this);
}

void FlashDrawing::disappear() {
    if (!_movie()) {
        _reportFinished();
        return;
    }
    // Stops what `once` and `loop` left running in the sub-movies, so that it doesn't go on beside
    // the last animation.
    _rewindSubMovies();
    _playWithChildren(_disappearAnim, false, this);
}

void FlashDrawing::render() {
    swf::FlashInstance* const movie = _movie();
    if (!movie) {
        return;
    }
    math::Vector2 const size(movie->getOriginalMovieWidth(), movie->getOriginalMovieHeight());
    // Half the size on each side of the centre: a movie of 200 by 100 at scale 0.5 reaches 50
    // pixels sideways and 25 up and down. It is worked out anew each time, because the point moves
    // and a subclass may vary `getScale`.
    math::Vector2 const halfSizeUcs = screenToUCS(size * getScale() * 0.5f);
    math::Vector2 const centreUcs = _point->getPos();
    math::Vector2 const topLeft = centreUcs - halfSizeUcs;
    math::Vector2 const bottomRight = centreUcs + halfSizeUcs;
    movie->setRect(topLeft.x, topLeft.y, bottomRight.x, bottomRight.y);
    movie->render();
}

float FlashDrawing::getSize() const {
    return _movie() ? _movie()->getOriginalMovieHeight() * getScale() : 0;
}

SubMovies FlashDrawing::_getSubMovies() const {
    // The paths have lost their minus signs. They point into this drawing's own strings, so they
    // must be used or copied while it lives.
    return {_appearAnim.path.data(), _disappearAnim.path.data(), _onceAnim.path.data(),
            _loopAnim.path.data()};
}

void FlashDrawing::handleEvent(swf::MovieController*, swf::MovieEvent event) {
    if (event == swf::MovieEvent_AnimationStopped) {
        _reportFinished();
    }
}

void FlashDrawing::_rewindSubMovies() {
    _movie()->subMoviePlayChildren(nullptr, 0, 0, false, nullptr);
}

void FlashDrawing::_playWithChildren(Animation const& animation, bool cycled,
                                     swf::MovieControllerListener* listener) {
    _movie()->subMoviePlay(animation.path.data(), animation.from(), animation.to(), cycled, listener);
    // The children get no listener, or one animation would report its end several times.
    _movie()->subMoviePlayChildren(animation.path.data(), animation.from(), animation.to(), cycled, nullptr);
}

} // namespace ap::drawing

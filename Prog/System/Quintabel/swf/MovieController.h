#pragma once

#include "cstl/RefPtr.h"
#include "math/Vector.h"
#include "swf/InstanceLife.h"
#include "swf/MovieControllerListener.h"
#include "swf/StateBlock.h"

namespace gfx::tex {
class Texture;
}

namespace swf {

class FlashInstance;
class Movie;
class ThreadSafeMovieControllerListener;
struct MovieControllerData;

/// Plays one timeline of an instance, and lives as long as that does.
///
/// Frames count from 0. In a range, -2 is the current frame, and -1 or any other frame that the timeline
/// doesn't have is its last. A range may run backwards. Whatever raises an event may destroy the instance.
class MovieController : public cstl::SafeExclusiveBDList<MovieController, FlashInstance>::Item,
                        public cstl::SafeExclusiveBDList<MovieController, MovieControllerListener>::Item,
                        public cstl::HandleTarget<MovieController> {
public:
    /// Only `FlashInstance` has a use for it.
    MovieController() = default;
    MovieController(MovieController const&) = delete;
    MovieController& operator=(MovieController const&) = delete;

    /// Interrupts the present listener, tells the new one that it has started, and goes to `from`. Gives the
    /// movie's play count, or 0 when a listener has destroyed the instance or asked for something else.
    ///
    /// While a listener hears that it is interrupted, unless by `stop`, its own `play` and `stop` on this
    /// timeline only move the frame: they give way to what has interrupted it, and raise no events.
    uint32_t play(int from, int to, bool cycled, MovieControllerListener* listener = nullptr);
    /// The same without leaving the current frame, or losing the time that it has been shown.
    void continuePlay(int from, int to, bool cycled, MovieControllerListener* listener = nullptr);
    /// An unknown label is the last frame. With a null one nothing happens.
    void playLabels(char const* from, char const* to, bool cycled,
                    MovieControllerListener* listener = nullptr);
    void continuePlayLabels(char const* from, char const* to, bool cycled,
                            MovieControllerListener* listener = nullptr);
    /// `play`, starting at a random frame of the range. UI thread only.
    void playRandomly(int from, int to, bool cycled, MovieControllerListener* listener = nullptr);

    /// All three interrupt the listener. What it plays while it hears of a `stop` starts, but is stopped too,
    /// so that it ends in the next update.
    void stop();
    void gotoFrame(int frame) { play(frame, frame, false); }
    void gotoFrameByLabel(char const* label) { playLabels(label, label, false); }

    bool isPlaying() const;
    bool isCycled() const;
    /// Whether it plays with exactly this listener, or with none for null.
    bool isPlayedBy(MovieControllerListener const* listener) const;
    /// 1 or -1; 0 while it doesn't play.
    int playingDirection() const;

    uint32_t currentFrame() const;
    /// Goes on playing from there. -1 is the last frame; any other that doesn't exist is ignored.
    void setCurrentFrame(int frame);
    uint32_t numFrames() const;
    /// -1 when no frame has the label.
    int getFrameByLabel(char const* label) const;
    /// Null for a frame that has no label or doesn't exist.
    char const* getFrameName(int frame) const;

    /// Both may be null.
    char const* name() const;
    char const* path() const;
    Movie& movie() const;
    cstl::RefPtr<InstanceLife> const& getInstanceLife() const;

    /// These three concern the shapes that the timeline places itself, in any frame. Null ends an override.
    gfx::tex::Texture* getTextureOverride() const;
    void setTextureOverride(gfx::tex::Texture* texture);
    /// Of their vertices, wherever they are placed; minus infinity without any.
    math::Vector2 getMovieSize() const;

    void debugPrintFrameLabels() const;

private:
    friend FlashInstance;
    friend MovieControllerListener;
    friend ThreadSafeMovieControllerListener;

    /// Gives the listener that it had, or null. There is no event.
    MovieControllerListener* _detachListener();
    /// Does nothing without a listener. False when the listener has destroyed this controller.
    bool _raise(MovieControllerListener* listener, MovieEvent event);
    /// `_raise`, while plays and stops only move the frame.
    bool _raiseGivingWay(MovieControllerListener* listener, MovieEvent event);
    /// For an event that has waited since the request of this number. Its listener gives way to a later play,
    /// and hears of a later stop after it.
    void _raiseLate(MovieControllerListener* listener, MovieEvent event, uint32_t request);
    /// `play`; false when it doesn't take place or the controller is gone.
    bool _play(int from, int to, bool cycled, MovieControllerListener* listener);
    void _checkStopped();

    FlashInstance* _instance = nullptr;
    MovieControllerData const* _data = nullptr;
    StateBlock _state;
    MovieControllerListener* _listener = nullptr;
    /// Counts the plays and stops, so that each knows whether an event has led to another.
    uint32_t _latestRequest = 0;
    /// The latest play's own number in that count.
    uint32_t _latestPlay = 0;
    /// Set while a listener hears of a play that has been replaced, and for good once the instance is being
    /// destroyed.
    bool _givesWay = false;
    /// Set while a listener hears of a stop. A further one then raises no event, or a listener that answers
    /// each by playing and stopping again would never return.
    bool _isStopping = false;
};

} // namespace swf

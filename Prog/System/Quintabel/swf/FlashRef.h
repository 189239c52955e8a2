#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "cstl/WeakHandle.h"

#include <memory>

namespace swf {

class FlashInstance;
class FlashManager;

/// Shows a movie: it owns an instance, which the manager advances and draws every frame. UI thread only. It
/// may be destroyed at any time, also by a listener of its own movie.
class FlashRef : public cstl::SafeExclusiveBDList<FlashRef>::Item, public cstl::HandleTarget<FlashRef> {
public:
    static constexpr uint32_t defaultLevel = 50;

    explicit FlashRef(char const* name);
    FlashRef(FlashRef const&) = delete;
    FlashRef& operator=(FlashRef const&) = delete;
    ~FlashRef();

    /// Starts over with the movie of this name, standing on its first frame. Loads it if need be, which
    /// blocks. A failure is logged, and leaves no instance.
    void createInstance(char const* name);
    /// Also puts all settings back to their defaults.
    void destroyInstance();
    /// May be null.
    FlashInstance* getFlashInstance() const { return _instance.get(); }

    /// Higher levels are drawn on top. On one level, so is the reference that came there last.
    uint32_t level() const { return _level; }
    void setLevel(uint32_t level);
    float playSpeed() const { return _playSpeed; }
    void setPlaySpeed(float speed) { _playSpeed = speed; }
    /// A hidden movie goes on playing.
    bool isHidden() const { return _isHidden; }
    void setHidden(bool isHidden) { _isHidden = isHidden; }
    /// A paused movie is still drawn.
    bool isPaused() const { return _isPaused; }
    void setPaused(bool isPaused) { _isPaused = isPaused; }

private:
    friend FlashManager;

    std::unique_ptr<FlashInstance> _instance;
    uint32_t _level = defaultLevel;
    float _playSpeed = 1;
    bool _isPaused = false;
    bool _isHidden = false;
    /// Whether the manager's present update has still to advance it.
    bool _isDue = false;
};

} // namespace swf

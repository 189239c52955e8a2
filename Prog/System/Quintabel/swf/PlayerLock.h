#pragma once

namespace swf {

/// Holds the one recursive lock of the movie player for a scope. Instances, controllers and listeners take it
/// themselves, so that the UI thread may work on any movie while the loading screen plays one.
class [[nodiscard]] PlayerLock {
public:
    PlayerLock();
    PlayerLock(PlayerLock const&) = delete;
    PlayerLock& operator=(PlayerLock const&) = delete;
    ~PlayerLock();

    /// Gives the lock up for a scope, however deeply it is held. A listener on the UI thread runs inside one,
    /// because a script may wait for the render thread there.
    class [[nodiscard]] Pause {
    public:
        Pause();
        Pause(Pause const&) = delete;
        Pause& operator=(Pause const&) = delete;
        ~Pause();

    private:
        unsigned _depth;
    };
};

} // namespace swf

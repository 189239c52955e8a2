#pragma once

namespace threadutil {

/// Work for the main thread. Exactly one of its two functions is called, and each ends the object's life.
class Callback {
public:
    virtual ~Callback() = default;

    /// Does the work and then destroys the callback.
    virtual void execute() = 0;

    /// Destroys a callback that will never run. Override it for one that was not made with plain `new`.
    virtual void discard() { delete this; }
};

} // namespace threadutil

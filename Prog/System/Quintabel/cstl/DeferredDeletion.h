#pragma once

namespace cstl {

/// Base of an object that may be told to go while its own code is still running, typically by a script
/// callback.
///
///     void Effect::update() {
///         UseScope const inUse(*this);
///         _callScript();              // may call requestDeletion()
///         if (!isDeletionRequested()) {
///             _advance();
///         }
///     }                               // a requested deletion happens here
///
/// The object belongs to one thread.
class DeferredDeletion {
public:
    /// Keeps the object alive to the end of a block. Scopes nest.
    class [[nodiscard]] UseScope {
    public:
        explicit UseScope(DeferredDeletion& object) : _object(object) { ++_object._uses; }
        UseScope(UseScope const&) = delete;
        UseScope& operator=(UseScope const&) = delete;
        ~UseScope() { _object._endUse(); }

    private:
        DeferredDeletion& _object;
    };

    DeferredDeletion(DeferredDeletion const&) = delete;
    DeferredDeletion& operator=(DeferredDeletion const&) = delete;

    /// Deletes the object at once, or else when its last `UseScope` ends. Further requests change nothing.
    void requestDeletion();

    bool isDeletionRequested() const { return _isDeletionRequested; }
    bool isInUse() const { return _uses != 0; }

protected:
    DeferredDeletion() = default;
    virtual ~DeferredDeletion() = default;

    /// Frees the object. Override it for objects that don't come from plain `new`.
    virtual void _deleteNow() { delete this; }

private:
    void _endUse();
    void _deleteIfDue();

    unsigned _uses = 0;
    bool _isDeletionRequested = false;
};

} // namespace cstl

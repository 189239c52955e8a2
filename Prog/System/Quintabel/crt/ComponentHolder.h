#pragma once

#include <atomic>
#include <cstdint>

namespace crt::detail {

/// How a component's constructor tells that it has started. Warns if it dies without having been told.
class InitStatus {
public:
    InitStatus(char const* componentName, void const* codeLocation)
        : _componentName(componentName), _codeLocation(codeLocation) {}
    ~InitStatus();
    InitStatus(InitStatus const&) = delete;
    InitStatus& operator=(InitStatus const&) = delete;

    void setSucceeded() { _succeeded = true; }
    bool succeeded() const { return _succeeded; }

private:
    bool _succeeded = false;
    char const* _componentName;
    void const* _codeLocation;
};

/// The static record of one component, and all of `crt::Component` that doesn't depend on its class.
/// It is constant-initialised and never destroyed, so it works in every phase of the process.
class ComponentHolderBase {
public:
    constexpr explicit ComponentHolderBase(char const* name) : _name(name) {}

    char const* name() const { return _name; }
    int useCount() const { return _useCount; }

    /// A spin lock that serialises start, stop and configuration. A component that reaches for itself while
    /// it starts or stops is reported, and `lock` then answers false.
    [[nodiscard]] bool lock();
    void unlock();

    /// These two need the lock. The first use links the record into the list of live components and the last
    /// unlinks it. `dropUse` answers whether it took the last use; without any it changes nothing.
    void addUse();
    bool dropUse();

    void reportFailedStart() const;
    void reportLateConfiguration() const;

    /// Prints the components that are still in use, if any, and returns how many there are.
    static int reportLiveComponents();

private:
    void linkGlobal(bool link);

    char const* _name;
    ComponentHolderBase* _next = nullptr;
    std::atomic<uintptr_t> _owner = 0;
    std::atomic<int> _useCount = 0;
};

/// Holds a component's lock for a scope; false when the lock was refused.
class ComponentLock {
public:
    explicit ComponentLock(ComponentHolderBase& holder) : _holder(holder), _locked(holder.lock()) {}
    ~ComponentLock() {
        if (_locked) {
            _holder.unlock();
        }
    }
    ComponentLock(ComponentLock const&) = delete;
    ComponentLock& operator=(ComponentLock const&) = delete;

    explicit operator bool() const { return _locked; }

private:
    ComponentHolderBase& _holder;
    bool _locked;
};

} // namespace crt::detail

#pragma once

#include "crt/ComponentHolder.h"
#include "cstl/WeakHandle.h"

#include <atomic>
#include <cstddef>
#include <new>
#include <utility>

namespace crt {

using InitStatus = detail::InitStatus;

/// Base of a reference-counted engine component: the first user constructs the one instance, in static
/// storage, and the last one destroys it. Any thread may take and release uses.
///
///     class Mixer : public crt::Component<Mixer> {
///     public:
///         static constexpr char const* componentName = "Mixer";
///
///     private:
///         friend Component;
///         explicit Mixer(crt::InitStatus& status);
///         ~Mixer();
///     };
///
/// A constructor that can fail takes the status first and calls `setSucceeded()`; one that can't leaves it
/// out.
template <class T>
class Component {
public:
    Component(Component const&) = delete;
    Component& operator=(Component const&) = delete;

    /// Takes one use; null, with no use taken, when the component can't start.
    /// Only the first user's arguments reach the constructor.
    template <class... Arguments>
    static T* componentAcquire(Arguments&&... arguments) {
        detail::ComponentLock lock(_holder);
        if (!lock) {
            return nullptr;
        }
        if (_holder.useCount() == 0) {
            _instance = _construct(std::forward<Arguments>(arguments)...);
        }
        if (isActive()) {
            _holder.addUse();
        }
        return instance();
    }

    /// `componentAcquire`, with a fatal report on failure.
    template <class... Arguments>
    static T* componentInit(Arguments&&... arguments) {
        T* component = componentAcquire(std::forward<Arguments>(arguments)...);
        if (!component) {
            _holder.reportFailedStart();
        }
        return component;
    }

    /// Releases one use; does nothing when there is none. The last one also kills the script handles.
    static void componentTerm() {
        detail::ComponentLock lock(_holder);
        if (lock && _holder.dropUse()) {
            instance()->~T();
            cstl::notifyDestroyed(_instance.exchange(nullptr));
        }
    }

    /// Null until the constructor has succeeded, and again once the destructor has ended.
    static T* instance() { return _instance.load(std::memory_order_acquire); }
    static bool isActive() { return instance() != nullptr; }
    static int componentUseCount() { return _holder.useCount(); }

protected:
    Component() = default;
    ~Component() = default;

    static inline constinit detail::ComponentHolderBase _holder{T::componentName};

private:
    static void* _storage() {
        alignas(T) static std::byte bytes[sizeof(T)];
        return bytes;
    }

    template <class... Arguments>
    static T* _construct(Arguments&&... arguments) {
        if constexpr (requires(InitStatus & status) { T(status, std::forward<Arguments>(arguments)...); }) {
            InitStatus status(T::componentName, __builtin_return_address(0));
            T* component = ::new (_storage()) T(status, std::forward<Arguments>(arguments)...);
            if (status.succeeded()) {
                return component;
            }
            component->~T();
            return nullptr;
        } else {
            return ::new (_storage()) T(std::forward<Arguments>(arguments)...);
        }
    }

    static inline constinit std::atomic<T*> _instance = nullptr;
};

/// A component with settings that are made before it starts and outlive it.
template <class T, class Settings>
class ConfigurableComponent : public Component<T> {
public:
    using Configuration = Settings;

    static Configuration const& configuration() { return _configuration(); }

    /// Reported when the component already runs, and stored all the same.
    static void configure(Configuration const& configuration) {
        detail::ComponentLock lock(Component<T>::_holder);
        if (Component<T>::isActive()) {
            Component<T>::_holder.reportLateConfiguration();
        }
        _configuration() = configuration;
    }

private:
    static Configuration& _configuration() {
        static Configuration configuration{};
        return configuration;
    }
};

/// One use of a component, held for the lifetime of this object.
template <class T>
class ComponentUse {
public:
    ComponentUse() : _component(T::componentInit()) {}
    ~ComponentUse() {
        if (_component) {
            T::componentTerm();
        }
    }
    ComponentUse(ComponentUse const&) = delete;
    ComponentUse& operator=(ComponentUse const&) = delete;

    /// False when the component couldn't start.
    explicit operator bool() const { return _component != nullptr; }
    T* operator->() const { return _component; }
    T& operator*() const { return *_component; }

private:
    T* _component;
};

} // namespace crt

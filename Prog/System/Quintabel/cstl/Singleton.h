#pragma once

#include "cstl/WeakHandle.h"

#include <utility>

namespace cstl {

/// Holds the one instance of `T`, which may derive from it but need not. Nothing is created on first use: a
/// start-up step creates the instance and destroys it again, on the main thread.
template <class T>
class Singleton {
public:
    /// The instance, or null while there is none.
    static T* instance() { return _pClass; }

    /// Creates the instance unless it exists. It becomes visible once its constructor has returned.
    template <class Concrete = T, class... Args>
    static T* createInstance(Args&&... args) {
        if (!_pClass) {
            _pClass = new Concrete(std::forward<Args>(args)...);
        }
        return _pClass;
    }

    /// Destroys the instance, if any, and kills its script handles. It stays visible while its destructor
    /// runs.
    static void destroyInstance() {
        void const* const block = _pClass;
        delete _pClass;
        _pClass = nullptr;
        notifyDestroyed(block, sizeof(T));
    }

    static inline T* _pClass = nullptr;
};

/// Owns the instance of `T` for the length of a scope.
template <class T>
class ScopedSingleton {
public:
    template <class... Args>
    explicit ScopedSingleton(Args&&... args) {
        Singleton<T>::createInstance(std::forward<Args>(args)...);
    }

    ScopedSingleton(ScopedSingleton const&) = delete;
    ScopedSingleton& operator=(ScopedSingleton const&) = delete;
    ~ScopedSingleton() { Singleton<T>::destroyInstance(); }

    T& operator*() const { return *Singleton<T>::instance(); }
    T* operator->() const { return Singleton<T>::instance(); }
};

} // namespace cstl

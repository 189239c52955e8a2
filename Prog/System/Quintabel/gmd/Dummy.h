#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "mem/New.h"

#include <concepts>

// Debug drawing never fails for lack of memory: each type has one dummy, which stands in for the objects that
// don't fit into the pool. Everybody may set a dummy's parameters, and nobody draws or destroys it.
namespace gmd {

class DummyBase {
public:
    bool isDummy() const { return _isDummy; }

private:
    template <class T>
    friend class DummyHolder;

    bool _isDummy = false;
};

/// Selects the constructor of a type whose dummy must do less than its other objects.
struct DummyTag {};

/// Registers itself during static initialisation, so that the manager can make and destroy all dummies.
class DummyCreator : public cstl::ExclusiveBidirectionalList<DummyCreator>::Item {
public:
    static void createAll(mem::PoolPtr const& pool);
    static void destroyAll(mem::PoolPtr const& pool);

protected:
    DummyCreator();
    ~DummyCreator();

private:
    virtual void create(mem::PoolPtr const& pool) = 0;
    virtual void destroy(mem::PoolPtr const& pool) = 0;
};

template <class T>
class DummyHolder final : DummyCreator {
public:
    /// Null while the manager is stopped.
    static T* get() { return _instance._dummy; }

private:
    void create(mem::PoolPtr const& pool) override {
        if constexpr (std::constructible_from<T, DummyTag>) {
            _dummy = mem::create<T>(pool, DummyTag());
        } else {
            _dummy = mem::create<T>(pool);
        }
        if (_dummy) {
            _dummy->_isDummy = true;
        }
    }

    void destroy(mem::PoolPtr const& pool) override { mem::destroy(pool, std::exchange(_dummy, nullptr)); }

    static DummyHolder _instance;

    T* _dummy = nullptr;
};

template <class T>
DummyHolder<T> DummyHolder<T>::_instance;

} // namespace gmd

#pragma once

#include "ovs/Log.h"

#include <algorithm>
#include <vector>

namespace gmp {

/// A fixed number of places for objects made with `new`, which the collection owns. An object keeps its
/// place, so objects may be added and removed during a walk. For one thread.
template <class T>
class COLLECTION {
public:
    /// The name, which must outlive the collection, is for the log.
    explicit COLLECTION(size_t capacity, char const* name = "StandardCollection")
        : _places(capacity), _name(name) {}
    COLLECTION(COLLECTION const&) = delete;
    COLLECTION& operator=(COLLECTION const&) = delete;
    ~COLLECTION() { destroyAll(); }

    char const* getName() const { return _name; }
    size_t getCapacity() const { return _places.size(); }
    /// One past the highest place in use.
    size_t getCount() const { return _count; }
    /// Null for a free place.
    T* at(size_t place) const { return place < _count ? _places[place] : nullptr; }
    bool contains(T const* object) const { return _placeOf(object) < _count; }

    /// Takes the lowest free place. False, with the object still the caller's, when it is in the collection
    /// already or there is no room.
    bool add(T* object) {
        if (contains(object)) {
            return false;
        }
        size_t const place = _placeOf(nullptr);
        if (place == _places.size()) {
            OVS_LOG_ERROR("GamePost") << "Not enough place to register object in collection " << _name;
            return false;
        }
        _places[place] = object;
        _count = std::max(_count, place + 1);
        return true;
    }

    /// Hands the object back to the caller; its own destructor may do this.
    bool remove(T const* object) {
        size_t const place = _placeOf(object);
        if (place == _count) {
            return false;
        }
        _places[place] = nullptr;
        while (_count > 0 && !_places[_count - 1]) {
            --_count;
        }
        return true;
    }

    /// From the highest place down.
    void destroyAll() {
        while (_count > 0) {
            T* const object = _places[_count - 1];
            remove(object);
            delete object;
        }
    }

    template <class Visit>
    void forEach(Visit visit) const {
        for (size_t place = 0; place < _count; ++place) {
            if (T* const object = _places[place]) {
                visit(*object);
            }
        }
    }

private:
    /// The count when there is no such place.
    size_t _placeOf(T const* object) const {
        return std::find(_places.begin(), _places.begin() + _count, object) - _places.begin();
    }

    std::vector<T*> _places;
    size_t _count = 0;
    char const* _name;
};

} // namespace gmp

#include "cstl/StringDC.h"

#include "mem/New.h"

#include <cstring>

namespace cstl {
namespace {

/// Capacities are multiples of this many units.
constexpr uint32_t granularity = 16;

} // namespace

template <class C>
bool StringDC<C>::assign(C const* text, size_t length) {
    if (!text) {
        clear();
        return true;
    }
    // The old buffer may hold the text, so it lives until that has been copied.
    StringDC old;
    if (!_hasRoomFor(length)) {
        swap(old);
    }
    if (!allocate(length)) {
        return false;
    }
    std::memmove(_data, text, length * sizeof(C));
    _data[length] = 0;
    return true;
}

template <class C>
C* StringDC<C>::allocate(size_t length) {
    if (_hasRoomFor(length)) {
        return _data;
    }
    clear();
    if (length < notOwned - granularity) {
        auto const capacity = static_cast<uint32_t>(mem::alignUp(length + 1, granularity));
        _data = mem::allocateArray<C>(mem::defaultPool(), capacity);
        _capacity = _data ? capacity : 0;
    }
    return _data;
}

template <class C>
void StringDC<C>::clear() {
    if (_data && _capacity != notOwned) {
        mem::freeArray(mem::defaultPool(), _data);
    }
    _data = nullptr;
    _capacity = 0;
}

template class StringDC<char>;
template class StringDC<unsigned short>;

} // namespace cstl

#pragma once

#include "datainstance/PointerTranslator.h"

#include <new>
#include <span>

namespace mesh {

/// Copies objects that lie side by side. Each is recorded in the pass, so pointers to it find its copy.
template <class T>
T* cloneArray(std::span<T const> source, datainstance::PointerTranslator& translator) {
    T* const copies = static_cast<T*>(::operator new(source.size_bytes()));
    for (size_t i = 0; i < source.size(); ++i) {
        translator.addEntry(&source[i], copies + i);
        ::new (copies + i) T(source[i], translator);
    }
    return copies;
}

/// Frees what `cloneArray` gave. Call it before destroying anything that points at the elements, which would
/// otherwise take them for blocks of their own.
template <class T>
void destroyArray(std::span<T> copies, datainstance::PointerTranslator& translator) {
    static_assert(std::is_trivially_destructible_v<T>);
    for (T& copy : copies) {
        translator.markDestroyed(&copy);
        copy.destroyMembers(translator);
    }
    ::operator delete(copies.data());
}

} // namespace mesh

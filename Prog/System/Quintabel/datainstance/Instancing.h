#pragma once

#include "datainstance/PointerTranslator.h"
#include "mem/New.h"

/// Private, modifiable deep copies of loaded data. A type takes part with two members:
///
///     Node(Node const& source, PointerTranslator& translator);  // calls cloneRef for what it owns
///     void destroyMembers(PointerTranslator& translator);       // calls destroyRef for the same; optional
///
/// A class hierarchy adds `virtual Base* clone(PointerTranslator&) const`, which each class implements as
/// `return datainstance::copy(*this, translator);`. Objects are known by their address, so refer to each
/// through one type.
namespace datainstance {

/// A new copy of exactly a `T`, recorded before its members are copied so that they may lead back to it. Null
/// when the pass has failed, which it does when the pool or the table is exhausted.
template <class T>
T* copy(T const& source, PointerTranslator& translator) {
    if (translator.hasFailed()) {
        return nullptr;
    }
    void* const block = translator.pool()->allocate(sizeof(T), alignof(T), mem::callSite(), mem::AT_SCALAR);
    if (!block || !translator.addEntry(&source, block)) {
        mem::destroy(translator.pool(), static_cast<std::byte*>(block));
        translator.fail();
        return nullptr;
    }
    return ::new (block) T(source, translator);
}

/// The copy that this pass has of `source`, made now if there is none. Null for null.
template <class T>
T* cloneRef(T const* source, PointerTranslator& translator) {
    if (!source) {
        return nullptr;
    }
    if (void* const known = translator.find(source)) {
        return static_cast<T*>(known);
    }
    if constexpr (requires { source->clone(translator); }) {
        return static_cast<T*>(source->clone(translator));
    } else {
        return copy(*source, translator);
    }
}

/// Frees a copy unless this pass has already, and clears the pointer either way.
template <class T>
void destroyRef(T*& pointer, PointerTranslator& translator) {
    T* const object = std::exchange(pointer, nullptr);
    if (!object || translator.isDestroyed(object)) {
        return;
    }
    translator.markDestroyed(object);
    if constexpr (requires { object->destroyMembers(translator); }) {
        object->destroyMembers(translator);
    }
    mem::destroy(translator.pool(), object);
}

/// Frees a copy in a pass of its own.
template <class T>
void destroy(T*& pointer, mem::PoolPtr const& pool = mem::defaultPool()) {
    PointerTranslator translator(pool);
    destroyRef(pointer, translator);
}

/// A copy made in a pass of its own: whole, or else null with nothing left behind.
template <class T>
T* clone(T const* source, mem::PoolPtr const& pool = mem::defaultPool()) {
    T* result = nullptr;
    {
        PointerTranslator translator(pool);
        result = cloneRef(source, translator);
        if (!translator.hasFailed()) {
            return result;
        }
    }
    destroy(result, pool);
    return nullptr;
}

} // namespace datainstance

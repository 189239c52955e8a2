#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "datainstance/Instancing.h"

#include <memory>

// Instancing for lists that own their items.
namespace anim::detail {

template <class T>
void cloneList(cstl::ExclusiveBidirectionalList<T>& list, cstl::ExclusiveBidirectionalList<T> const& source,
               datainstance::PointerTranslator& translator) {
    for (T const& item : source) {
        if (T* const copy = datainstance::cloneRef(&item, translator)) {
            list.push_back(*copy);
        }
    }
}

template <class T>
void destroyList(cstl::ExclusiveBidirectionalList<T>& list, datainstance::PointerTranslator& translator) {
    // A forged image can give two owners the same list, whose items the first has freed: so nothing is
    // unlinked, and no item is touched before it is known to be alive.
    T* item = list.first();
    std::construct_at(&list);
    while (item && !translator.isDestroyed(item)) {
        T* doomed = std::exchange(item, list.next(*item));
        datainstance::destroyRef(doomed, translator);
    }
}

} // namespace anim::detail

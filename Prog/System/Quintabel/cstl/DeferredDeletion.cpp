#include "cstl/DeferredDeletion.h"

namespace cstl {

void DeferredDeletion::requestDeletion() {
    _isDeletionRequested = true;
    _deleteIfDue();
}

void DeferredDeletion::_endUse() {
    --_uses;
    _deleteIfDue();
}

void DeferredDeletion::_deleteIfDue() {
    if (_isDeletionRequested && _uses == 0) {
        // The destructor counts as a use, so that callbacks it makes cannot delete the object again.
        ++_uses;
        _deleteNow();
    }
}

} // namespace cstl

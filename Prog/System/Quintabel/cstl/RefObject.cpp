/*
 * Frees into the default pool here, so RefObject.h needn't include mem/New.h.
 */
#include "cstl/RefObject.h"

#include "mem/New.h"

namespace cstl {

void RefObject::destroy() {
    mem::destroy(mem::defaultPool(), this);
}

} // namespace cstl

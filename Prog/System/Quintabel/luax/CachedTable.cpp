#include "luax/CachedTable.h"

namespace luax {
namespace {

cstl::SafeExclusiveBDList<CachedTableBase> cachedTables;

} // namespace

CachedTableBase::CachedTableBase() {
    cachedTables.push_front(*this);
}

// A block that is built anew enters at the front, behind the walk, so each is read once.
void CachedTableBase::reloadAll() {
    for (CachedTableBase& table : cachedTables) {
        table.reload();
    }
}

} // namespace luax

/*
 * Keeps the enabled names in a list without duplicates, whose nodes lie in the pool until they are
 * removed or the list goes.
 */
#include "gmd/RenderSets.h"

#include "cstl/Crc32.h"
#include "mem/New.h"

namespace gmd {

// The key comes from the shortened `name`, not from `fullName`, and so needs `name` to be
// initialised first.
RenderSet::RenderSet(char const* fullName) : name(fullName), key(typeIdOfName(name.c_str())) {}

RenderSets::~RenderSets() {
    while (RenderSet* const set = _sets.pop_front()) {
        mem::destroy(_pool, set);
    }
}

void RenderSets::add(char const* name) {
    // Also true for null.
    if (contains(name)) {
        return;
    }
    if (RenderSet* const set = mem::create<RenderSet>(_pool, name)) {
        _sets.push_back(*set);
    }
}

void RenderSets::remove(char const* name) {
    if (RenderSet* const set = name ? _find(name) : nullptr) {
        _sets.erase(*set);
        mem::destroy(_pool, set);
    }
}

RenderSet* RenderSets::_find(char const* name) const {
    // Shortened just like the stored names, so that a long name finds itself again.
    RenderSet const wanted(name);
    for (RenderSet& set : _sets) {
        if (set.key == wanted.key && set.name == wanted.name) {
            return &set;
        }
    }
    return nullptr;
}

} // namespace gmd

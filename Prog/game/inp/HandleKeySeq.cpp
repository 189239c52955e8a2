/*
 * A handler enters its names in the shared registry and withdraws them when it is destroyed.
 */
#include "game/inp/HandleKeySeq.h"

#include "game/inp/HandleKeySeqCollection.h"

namespace inp {

HandleKeySeq::HandleKeySeq(char const* name) {
    registerAs(name);
}

HandleKeySeq::~HandleKeySeq() {
    // The registry may be gone before its handlers.
    if (HandleKeySeqCollection* const registry = HandleKeySeqCollection::instance()) {
        registry->remove(*this);
    }
}

bool HandleKeySeq::registerAs(char const* name) {
    HandleKeySeqCollection* const registry = HandleKeySeqCollection::instance();
    return registry && registry->add(*this, name);
}

} // namespace inp

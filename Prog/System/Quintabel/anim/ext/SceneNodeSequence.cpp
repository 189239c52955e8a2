/*
 * Copies, loads and releases the table that maps bones to scene nodes. A clone gets its own entry
 * array by delegating to the span constructor and then swaps each node for the translator's copy.
 * The names still point to the source's texts, which therefore must outlive the clone.
 */
#include "anim/ext/SceneNodeSequence.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "gfx/SceneNode.h"

DATACOMPILE_REGISTER(anim::ext::SceneNodeSequence);
DATACOMPILE_REGISTER(anim::ext::SceneNodeSequence::Entry);

namespace anim::ext {

SceneNodeSequence::Entry::Entry(datacompile::Input& in) {
    in.relocateString(name);
    in.relocate(node);
    in.record(this);
}

SceneNodeSequence::SceneNodeSequence(std::span<Entry const> targets)
    : entries(new Entry[targets.size()]), count(static_cast<uint32_t>(targets.size())) {
    std::ranges::copy(targets, entries);
}

SceneNodeSequence::SceneNodeSequence(datacompile::Input& in) {
    in.relocateArray(entries, count);
    in.record(this);
}

SceneNodeSequence::SceneNodeSequence(SceneNodeSequence const& source,
                                     datainstance::PointerTranslator& translator)
    : SceneNodeSequence(source.targets()) {
    for (Entry& entry : targets()) {
        entry.node = datainstance::cloneRef(entry.node, translator);
    }
}

void SceneNodeSequence::destroyMembers(datainstance::PointerTranslator& translator) {
    // Just the nodes are handed back here; the array itself is left to the destructor.
    for (Entry& entry : targets()) {
        datainstance::destroyRef(entry.node, translator);
    }
}

} // namespace anim::ext

/*
 * Copies, loads and releases the table that maps extra channels to floats in material parameter
 * blocks. Cloning first duplicates the entries, then points each at the translator's copy of its
 * material, while the names stay shared with the source. destroyMembers walks the entries to hand
 * those copies back, so it has to run before the destructor frees the array.
 */
#include "anim/ext/MaterialAttributeSequence.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "gfx/Material.h"

DATACOMPILE_REGISTER(anim::ext::MaterialAttributeSequence);
DATACOMPILE_REGISTER(anim::ext::MaterialAttributeSequence::Entry);

namespace anim::ext {

MaterialAttributeSequence::Entry::Entry(datacompile::Input& in) {
    in.relocateString(name);
    in.relocate(material);
    in.record(this);
}

bool MaterialAttributeSequence::Entry::_Validator() const {
    // The sum is widened because a 32-bit offset near the top of its range could wrap and pass. In
    // a block of 16 bytes, offset 12 passes and 13 fails.
    return material && uint64_t{byteOffset} + sizeof(float) <= material->getParameterBlock().size();
}

MaterialAttributeSequence::MaterialAttributeSequence(std::span<Entry const> targets)
    : entries(new Entry[targets.size()]), count(static_cast<uint32_t>(targets.size())) {
    std::ranges::copy(targets, entries);
}

MaterialAttributeSequence::MaterialAttributeSequence(datacompile::Input& in) {
    in.relocateArray(entries, count);
    in.record(this);
}

MaterialAttributeSequence::MaterialAttributeSequence(MaterialAttributeSequence const& source,
                                                     datainstance::PointerTranslator& translator)
    : MaterialAttributeSequence(source.targets()) {
    for (Entry& entry : targets()) {
        entry.material = datainstance::cloneRef(entry.material, translator);
    }
}

void MaterialAttributeSequence::destroyMembers(datainstance::PointerTranslator& translator) {
    // A material that nothing draws with has no other owner.
    for (Entry& entry : targets()) {
        datainstance::destroyRef(entry.material, translator);
    }
}

} // namespace anim::ext

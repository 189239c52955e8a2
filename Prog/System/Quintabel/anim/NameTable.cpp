/*
 * Maps a bone or channel name to its position in a table by a linear search.
 */
#include "anim/NameTable.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::NameTable);
DATACOMPILE_REGISTER(anim::NameTable::Entry);

namespace anim {

NameTable::Entry::Entry(datacompile::Input& in) {
    in.relocateString(name);
    in.record(this);
}

NameTable::NameTable(datacompile::Input& in) {
    in.relocateArray(entries, count);
    in.record(this);
}

int32_t NameTable::indexOf(std::string_view name) const {
    for (uint32_t index = 0; index < count; ++index) {
        // Entries without a name are skipped, since a null pointer can't be compared as a string,
        // but they still count towards the positions.
        if (entries[index].name && entries[index].name == name) {
            return static_cast<int32_t>(index);
        }
    }
    return notFound;
}

} // namespace anim

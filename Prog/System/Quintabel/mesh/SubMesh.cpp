/*
 * Relocates, copies and destroys a submesh together with its render items. In a copy the items are
 * one block from cloneArray, which destroyMembers gives back, while the name is shared with the
 * source.
 */
#include "mesh/SubMesh.h"

#include "datacompile/AutoRegister.h"
#include "mesh/InstanceArray.h"

DATACOMPILE_REGISTER(mesh::SubMesh);

namespace mesh {

SubMesh::SubMesh(datacompile::Input& in) {
    in.relocateString(name);
    in.relocateArray(items, itemCount);
    in.record(this);
}

SubMesh::SubMesh(SubMesh const& source, datainstance::PointerTranslator& translator)
    : name(source.name),
      itemCount(source.itemCount),
      items(cloneArray<gfx::RenderItem>(source.renderItems(), translator)),
      flags(source.flags) {}

void SubMesh::destroyMembers(datainstance::PointerTranslator& translator) {
    destroyArray(renderItems(), translator);
}

} // namespace mesh

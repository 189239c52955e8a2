#include "mesh/Mesh.h"

#include "datacompile/AutoRegister.h"
#include "mesh/InstanceArray.h"

DATACOMPILE_REGISTER(mesh::Mesh);

namespace mesh {

using datainstance::cloneRef;
using datainstance::destroyRef;

Mesh::Mesh(datacompile::Input& in) : subMeshes(in) {
    in.relocateString(name);
    in.relocate(root);
    // Their types must be complete before these can be relocated and copied.
    in.require(!animatedNodes && !animatedAttributes && !network, "a mesh has animation");
    in.relocate(nodeFinder);
    in.relocate(subMeshFinder);
    in.record(this);
}

Mesh::Mesh(Mesh const& source, datainstance::PointerTranslator& translator)
    : name(source.name),
      root(cloneRef(source.root, translator)),
      subMeshes(cloneArray<SubMesh>(source.subMeshes, translator), source.subMeshes.size()),
      animatedNodes(nullptr),
      animatedAttributes(nullptr),
      network(nullptr),
      reserved(0),
      nodeFinder(cloneRef(source.nodeFinder, translator)),
      subMeshFinder(cloneRef(source.subMeshFinder, translator)),
      reservedBlock{},
      flags(source.flags) {}

void Mesh::destroyMembers(datainstance::PointerTranslator& translator) {
    destroyArray<SubMesh>(subMeshes, translator);
    destroyRef(subMeshFinder, translator);
    destroyRef(nodeFinder, translator);
    destroyRef(root, translator);
}

gfx::SceneNode* Mesh::findNode(char const* nodeName) const {
    return nodeFinder ? nodeFinder->find(nodeName).item() : nullptr;
}

SubMesh* Mesh::findSubMesh(char const* subMeshName) const {
    return subMeshFinder ? subMeshFinder->find(subMeshName).item() : nullptr;
}

bool Mesh::_Validator() const {
    return name && root;
}

} // namespace mesh

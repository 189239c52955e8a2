/*
 * Sets up a mesh from a data image, copies it into an instance, takes that apart again, and poses
 * it. One translator passes through the whole copy, so that pointers between the parts lead to the
 * copies.
 */
#include "mesh/Mesh.h"

#include "anim/Network.h"
#include "anim/ext/PoseApplication.h"
#include "datacompile/AutoRegister.h"
#include "mesh/InstanceArray.h"

DATACOMPILE_REGISTER(mesh::Mesh);

namespace mesh {

using datainstance::cloneRef;
using datainstance::destroyRef;

Mesh::Mesh(datacompile::Input& in) : subMeshes(in) {
    in.relocateString(name);
    in.relocate(root);
    in.relocate(animatedNodes);
    in.relocate(animatedAttributes);
    in.relocate(network);
    in.relocate(nodeFinder);
    in.relocate(subMeshFinder);
    in.record(this);
}

// Members are copied in the order of their declaration: the nodes and submeshes come before the
// finders that look them up.
Mesh::Mesh(Mesh const& source, datainstance::PointerTranslator& translator)
    : name(source.name),
      root(cloneRef(source.root, translator)),
      subMeshes(cloneArray<SubMesh>(source.subMeshes, translator), source.subMeshes.size()),
      animatedNodes(cloneRef(source.animatedNodes, translator)),
      animatedAttributes(cloneRef(source.animatedAttributes, translator)),
      network(cloneRef(source.network, translator)),
      reserved(0),
      nodeFinder(cloneRef(source.nodeFinder, translator)),
      subMeshFinder(cloneRef(source.subMeshFinder, translator)),
      reservedBlock{},
      flags(source.flags) {}

void Mesh::destroyMembers(datainstance::PointerTranslator& translator) {
    // Comes before the submesh finder, which would otherwise take the elements for blocks of their
    // own.
    destroyArray<SubMesh>(subMeshes, translator);
    destroyRef(network, translator);
    destroyRef(animatedAttributes, translator);
    destroyRef(animatedNodes, translator);
    destroyRef(subMeshFinder, translator);
    destroyRef(nodeFinder, translator);
    destroyRef(root, translator);
}

gfx::SceneNode* Mesh::findNode(char const* nodeName) const {
    // The tree itself is not searched: without a finder even an existing node gives null.
    return nodeFinder ? nodeFinder->find(nodeName).item() : nullptr;
}

SubMesh* Mesh::findSubMesh(char const* subMeshName) const {
    return subMeshFinder ? subMeshFinder->find(subMeshName).item() : nullptr;
}

bool Mesh::updatePose(anim::FiredEvents& events, std::span<std::byte> scratch) {
    // A mesh without a network counts as a success, since false tells the caller that the mesh is
    // gone.
    return !network || anim::updatePose(*network, animatedNodes, animatedAttributes, events, scratch);
}

bool Mesh::_Validator() const {
    return name && root;
}

} // namespace mesh

/*
 * Finds meshes by address in a small unordered array, so each lookup is a linear search over at
 * most 32 members.
 */
#include "asset/detail/PtrArray.h"

#include "mesh/Mesh.h"

namespace asset::detail {

void PtrArray::erase(mesh::Mesh const& mesh) {
    if (auto const found = std::ranges::find(_members, &mesh); found != _members.end()) {
        _members.eraseUnordered(found);
    }
}

bool PtrArray::contains(mesh::Mesh const& mesh) const {
    return std::ranges::find(_members, &mesh) != _members.end();
}

void PtrArray::updateWorldMatrices() const {
    for (mesh::Mesh const* member : _members) {
        // Inactive members are skipped, and their nodes keep the matrices they had.
        if (member->isActive()) {
            member->root->updateWorldMatrix();
        }
    }
}

} // namespace asset::detail

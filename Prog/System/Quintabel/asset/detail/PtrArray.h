#pragma once

#include "cstl/VectorFixArray.h"

#include <span>

namespace mesh {
struct Mesh;
}

namespace asset::detail {

/// The meshes of one scene, which it doesn't own.
class PtrArray {
public:
    static constexpr uint32_t capacity = 32;

    /// A full set drops the mesh.
    void append(mesh::Mesh& mesh) { _members.push_back(&mesh); }
    /// The last member takes its place. Ignores a mesh that is no member.
    void erase(mesh::Mesh const& mesh);
    bool contains(mesh::Mesh const& mesh) const;

    std::span<mesh::Mesh* const> members() const { return _members; }

    /// Of the members that are active.
    void updateWorldMatrices() const;

private:
    cstl::VectorFixArray<mesh::Mesh*, capacity> _members;
};

} // namespace asset::detail

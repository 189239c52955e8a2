#pragma once

#include "gfx/tools/Finder.h"
#include "mesh/SubMesh.h"

namespace anim {
class FiredEvents;
class Network;

namespace ext {
struct SceneNodeSequence;
struct MaterialAttributeSequence;
} // namespace ext
} // namespace anim

namespace mesh {

/// A tree of nodes and the submeshes that hang on it. It lies in a data image, or is an instance of one that
/// does: `datainstance::clone` copies everything that can change, and shares names and geometry with the
/// image. UI thread.
struct Mesh : cstl::HandleTarget<Mesh> {
    enum Flags : uint32_t {
        /// Moved and drawn while it is in a scene.
        Active = 1
    };

    explicit Mesh(datacompile::Input& in);
    Mesh(Mesh const& source, datainstance::PointerTranslator& translator);

    void destroyMembers(datainstance::PointerTranslator& translator);

    bool isActive() const { return (flags & Active) != 0; }
    void setActive(bool active) { flags = active ? flags | Active : flags & ~Active; }

    /// The first of this name, or null.
    gfx::SceneNode* findNode(char const* name) const;
    SubMesh* findSubMesh(char const* name) const;

    /// Evaluates the network, if there is one, tells its listeners and sets the local matrices and material
    /// parameters; see `anim::updatePose`. False when a listener has destroyed the mesh.
    bool updatePose(anim::FiredEvents& events, std::span<std::byte> scratch);

    /// Image hook.
    bool _Validator() const;

    char const* name;
    gfx::SceneNode* root;
    datacompile::ExportArray<SubMesh> subMeshes;
    /// What the network's poses are applied to. All three are null without animation.
    anim::ext::SceneNodeSequence* animatedNodes;
    anim::ext::MaterialAttributeSequence* animatedAttributes;
    anim::Network* network;
    uint32_t reserved;
    /// Either may be null.
    gfx::tools::NameFinder<gfx::SceneNode>* nodeFinder;
    gfx::tools::NameFinder<SubMesh>* subMeshFinder;
    uint32_t reservedBlock[7];
    uint32_t flags;
};

IMAGE_LAYOUT(Mesh, 76, (root, 4), (subMeshes, 8), (network, 28), (nodeFinder, 36), (subMeshFinder, 40),
             (flags, 72));

} // namespace mesh

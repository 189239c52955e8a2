#pragma once

#include "part/surfaces/IAnimSurface.h"
#include "part/surfaces/MeshSurface.h"

#include <memory>
#include <span>

namespace anim {
class Clip;
struct ClipSet;
struct NodeMapping;

namespace ext {
struct SceneNodeSequence;
}
} // namespace anim

namespace datainstance {
class PointerTranslator;
}

namespace gfx {
class SceneNode;
}

namespace part {

/// The points of a `MeshSurface`, each carried by a bone. Every instance has a skeleton of its own.
/// UI thread only.
class AnimMeshSurface final : public IEmitSurface, public IAnimSurface {
public:
    /// What a template is made of, all of which must outlive it. The bones lie in the root's tree.
    struct Rig {
        MeshSurface const& mesh;
        /// For each point, an index into `bones`. A point without a valid one is carried by the root.
        std::span<uint32_t const> pointBones;
        gfx::SceneNode& rootNode;
        anim::ext::SceneNodeSequence& bones;
        /// May be null.
        anim::ClipSet const* clips;
    };

    /// Makes a template.
    explicit AnimMeshSurface(Rig const& rig);
    AnimMeshSurface(AnimMeshSurface const& source, datainstance::PointerTranslator& translator);
    ~AnimMeshSurface() override;

    void destroyMembers(datainstance::PointerTranslator& translator);

    void getEmitMatrix(float u, float v, float w, math::Matrix43& out) const override;
    IAnimSurface* asAnimSurface() override { return this; }
    IAnimSurface const* asAnimSurface() const override { return this; }
    rtti::TypeId typeId() const override { return rtti::typeId<AnimMeshSurface>; }

    IAnimSurface* instantiate(char const* clipName, bool isLooping) const override;
    void destroyInstance() override;
    void update(float dt) override;
    IEmitSurface* asEmitSurface() override { return this; }

    MeshSurface const& getMesh() const { return _mesh; }

private:
    struct Player;

    MeshSurface const& _mesh;
    std::span<uint32_t const> _pointBones;
    gfx::SceneNode* _rootNode;
    anim::ext::SceneNodeSequence* _bones;
    anim::ClipSet const* _clips;
    /// Null in a template.
    std::unique_ptr<Player> _player;
};

/// The clip that `IAnimSurface::instantiate` takes for a name, or null.
anim::Clip const* findClip(anim::ClipSet const& clips, char const* name);

} // namespace part

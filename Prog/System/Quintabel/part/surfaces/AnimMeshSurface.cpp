/*
 * Moves emission points with an animated skeleton. A template only refers to its rig;
 * `instantiate` clones the root and the bones and adds a player, whose presence marks an instance.
 * `update` poses the cloned bones and refreshes the world matrices, from which `getEmitMatrix`
 * places a point.
 */
#include "part/surfaces/AnimMeshSurface.h"

#include "anim/AnimationNode.h"
#include "anim/ClipSet.h"
#include "anim/FiredEvents.h"
#include "anim/Network.h"
#include "anim/NodeMapping.h"
#include "anim/Playback.h"
#include "anim/Pose.h"
#include "anim/ext/PoseApplication.h"
#include "anim/ext/SceneNodeSequence.h"
#include "datainstance/Instancing.h"
#include "gfx/SceneNode.h"

namespace part {

struct AnimMeshSurface::Player {
    static constexpr uint32_t eventCapacity = 8;

    Player(anim::Clip const& clip, anim::ClipSet const& clips, anim::ext::SceneNodeSequence const& bones,
           unsigned playback)
        : mapping(anim::createNodeMapping(clips, &bones, nullptr)),
          network(std::make_unique<anim::AnimationNode>(&clip, mapping.get(), playback)),
          poseMemory(anim::Pose::byteSize(bones.count, 0) + anim::Pose::alignment) {}

    // The network's node is given a plain pointer to the mapping, so the mapping is declared first
    // and destroyed after the network.
    std::unique_ptr<anim::NodeMapping> mapping;
    anim::Network network;
    anim::FiredEvents events{eventCapacity};
    // The extra bytes leave room to align the pose within the buffer.
    std::vector<std::byte> poseMemory;
};

// Only a null name can fall back to the first clip; a given name that isn't found yields null.
anim::Clip const* findClip(anim::ClipSet const& clips, char const* name) {
    anim::Clip const* const named = clips.findClip(name ? name : "");
    return named || name || clips.clips().empty() ? named : clips.clips().front().clip;
}

AnimMeshSurface::AnimMeshSurface(Rig const& rig)
    : _mesh(rig.mesh),
      _pointBones(rig.pointBones),
      _rootNode(&rig.rootNode),
      _bones(&rig.bones),
      _clips(rig.clips) {}

// The mesh, the point bones and the clips stay shared with the source. The player isn't copied, so
// a clone is no instance until `instantiate` gives it one.
AnimMeshSurface::AnimMeshSurface(AnimMeshSurface const& source, datainstance::PointerTranslator& translator)
    : _mesh(source._mesh),
      _pointBones(source._pointBones),
      _rootNode(datainstance::cloneRef(source._rootNode, translator)),
      _bones(datainstance::cloneRef(source._bones, translator)),
      _clips(source._clips) {}

AnimMeshSurface::~AnimMeshSurface() = default;

void AnimMeshSurface::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(_bones, translator);
    datainstance::destroyRef(_rootNode, translator);
}

void AnimMeshSurface::getEmitMatrix(float u, float v, float w, math::Matrix43& out) const {
    uint32_t const index = _mesh.pickPoint(u, v, w);
    // The size test comes first, so a table shorter than the mesh isn't read past its end.
    bool const hasBone = index < _pointBones.size() && _pointBones[index] < _bones->count;
    gfx::SceneNode const* const carrier = hasBone ? _bones->entries[_pointBones[index]].node : _rootNode;
    out = _mesh.point(index) * carrier->getWorldMatrix();
}

IAnimSurface* AnimMeshSurface::instantiate(char const* clipName, bool isLooping) const {
    anim::Clip const* const clip = _clips ? findClip(*_clips, clipName) : nullptr;
    AnimMeshSurface* const instance = clip ? datainstance::clone(this) : nullptr;
    if (instance) {
        instance->_rootNode->setLocalMatrix(math::mIdentity);
        instance->_rootNode->forceUpdateWorldMatrix();
        unsigned const playback = isLooping ? unsigned{anim::PlayLooping} : 0;
        // The player is bound to the cloned bones, so playing it leaves the template still.
        instance->_player = std::make_unique<Player>(*clip, *_clips, *instance->_bones, playback);
    }
    return instance;
}

void AnimMeshSurface::destroyInstance() {
    if (_player) {
        AnimMeshSurface* instance = this;
        // Nothing may use the object after this.
        datainstance::destroy(instance);
    }
}

void AnimMeshSurface::update(float dt) {
    if (_player) {
        _player->network.advance(dt);
        // The bones must be posed before the world matrices are refreshed, or the points would lag
        // an update behind.
        anim::updatePose(_player->network, _bones, nullptr, _player->events, _player->poseMemory);
        _rootNode->forceUpdateWorldMatrix();
    }
}

} // namespace part

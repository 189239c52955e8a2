#pragma once

#include "anim/Pose.h"
#include "anim/ext/MaterialAttributeSequence.h"
#include "anim/ext/SceneNodeSequence.h"

// Moving a pose onto scene nodes and materials. Whatever the pose leaves unset, or doesn't have, keeps its
// value. Nothing here allocates.
namespace anim {

class FiredEvents;
class Network;

/// Writes the local matrices, all but their spare lanes, without marking anything stale: follow it with
/// `forceUpdateWorldMatrix`.
void applyBones(ext::SceneNodeSequence const& sceneNodes, Pose const& pose);

/// Sets the local matrices, for `updateWorldMatrix` to find. Logs each node that the pose is too short for.
void updateNodeSequence(ext::SceneNodeSequence const& sceneNodes, Pose const& pose);

void applyExtras(ext::MaterialAttributeSequence const& materialAttributes, Pose const& pose);

/// One object's frame: evaluates the network, tells its listeners, applies the pose, and clears `events`.
/// Either sequence may be null. The pose lies at the start of `scratch`, and the rest is the stack for
/// blending. False when a listener has destroyed the network, and so presumably the object.
bool updatePose(Network& network, ext::SceneNodeSequence const* sceneNodes,
                ext::MaterialAttributeSequence const* materialAttributes, FiredEvents& events,
                std::span<std::byte> scratch);

} // namespace anim

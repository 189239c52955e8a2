/*
 * Evaluates a network into a pose held in scratch memory and copies the result onto scene nodes
 * and materials by index. updatePose runs the whole frame: it evaluates, dispatches the events,
 * and applies the pose only if the network has survived its listeners. applyBones is a separate
 * path that writes the matrices in place.
 */
#include "anim/ext/PoseApplication.h"

#include "anim/FiredEvents.h"
#include "anim/Network.h"
#include "gfx/Material.h"
#include "gfx/SceneNode.h"
#include "ovs/Log.h"

#include <cstring>

namespace anim {
namespace {

constexpr char const* logChannel = "Anim";

} // namespace

void applyBones(ext::SceneNodeSequence const& sceneNodes, Pose const& pose) {
    for (size_t i = 0; i < sceneNodes.count && i < pose.bones.size(); ++i) {
        if (!pose.bones[i].isUnset()) {
            math::Matrix43 matrix = pose.bones[i].toMatrix();
            math::Matrix43& local = sceneNodes.entries[i].node->editLocalMatrix();
            // The spare lanes are carried over first, because the assignment after the loop
            // replaces whole rows.
            for (size_t row = 0; row < std::size(local.rows); ++row) {
                matrix.rows[row].spare = local.rows[row].spare;
            }
            local = matrix;
        }
    }
}

void updateNodeSequence(ext::SceneNodeSequence const& sceneNodes, Pose const& pose) {
    for (size_t i = 0; i < sceneNodes.count; ++i) {
        if (i >= pose.bones.size()) {
            OVS_LOG_ERROR(logChannel) << "updateNodeSequence doesn't have transform for node " << i;
        } else if (!pose.bones[i].isUnset()) {
            sceneNodes.entries[i].node->setLocalMatrix(pose.bones[i].toMatrix());
        }
    }
}

void applyExtras(ext::MaterialAttributeSequence const& materialAttributes, Pose const& pose) {
    for (size_t i = 0; i < materialAttributes.count && i < pose.extras.size(); ++i) {
        auto const& entry = materialAttributes.entries[i];
        if (!isUnset(pose.extras[i])) {
            // The block is addressed in bytes, so memcpy stores the float without asking for
            // alignment.
            std::memcpy(&entry.material->getParameterBlock()[entry.byteOffset], &pose.extras[i],
                        sizeof(float));
        }
    }
}

bool updatePose(Network& network, ext::SceneNodeSequence const* sceneNodes,
                ext::MaterialAttributeSequence const* materialAttributes, FiredEvents& events,
                std::span<std::byte> scratch) {
    uint32_t const boneCount = sceneNodes ? sceneNodes->count : 0;
    uint32_t const extraCount = materialAttributes ? materialAttributes->count : 0;
    size_t const poseSize = Pose::byteSize(boneCount, extraCount);
    scratch = Pose::alignedPart(scratch);
    if (poseSize > scratch.size()) {
        OVS_LOG_ERROR(logChannel) << "a pose of " << poseSize << " bytes doesn't fit into " << scratch.size();
        // True, because the network still exists; it was neither evaluated nor told of any events.
        return true;
    }

    // An evaluation that comes to nothing must not show the previous object's pose.
    Pose pose(scratch.data(), boneCount, extraCount);
    pose.clear();
    // The stack starts behind the pose: with 1024 aligned bytes and a pose of 256, blending gets
    // 768.
    network.evaluate(pose, events, scratch.subspan(poseSize));
    // Listeners run before the pose is applied, and one may destroy the network and the targets
    // with it. From here on, isAlive decides whether the nodes and materials can be touched.
    bool const isAlive = network.dispatchEvents(events);
    events.clear();
    if (isAlive && sceneNodes) {
        updateNodeSequence(*sceneNodes, pose);
    }
    if (isAlive && materialAttributes) {
        applyExtras(*materialAttributes, pose);
    }
    return isAlive;
}

} // namespace anim

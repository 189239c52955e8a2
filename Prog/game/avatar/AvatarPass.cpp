/*
 * Renders one asset into an offscreen target in two steps. `pose` brings the animation and the
 * world matrices up to date, and returns the root that `draw` takes. `draw` then sets up a camera
 * and a depth buffer, and renders the visible items through the queue. Lights and queue are
 * members that later calls use again.
 */
#include "game/avatar/AvatarPass.h"

#include "anim/FiredEvents.h"
#include "anim/Network.h"
#include "gfx/rhw/Device.h"

namespace avatar {
namespace {

using gfx::rhw::RenderTarget;

constexpr float nearPlane = 0.01f;
constexpr float farPlane = 10;
constexpr uint32_t maxPoseEvents = 100;

struct alignas(16) PoseScratch {
    std::byte bytes[100 * 1024];
};

} // namespace

std::unique_ptr<RenderTarget> AvatarPass::createTarget(uint32_t width, uint32_t height, uint32_t flags) {
    return RenderTarget::create(width, height, RenderTarget::R8G8B8A8, RenderTarget::FourSamples,
                                RenderTarget::AsTexture | flags);
}

asset::AssetRoot const* AvatarPass::pose(asset::AssetRef const& asset, char const* state) {
    asset::AssetRoot const* const root = asset.getAssetData();
    if (!root) {
        return nullptr;
    }
    mesh::Mesh& mesh = *root->mesh;
    if (mesh.network) {
        mesh.network->reset();
        if (state) {
            mesh.network->setState(state);
        }
        // Advancing by zero evaluates the network in its new state without letting time pass.
        mesh.network->advance(0);
    }
    anim::FiredEvents events(maxPoseEvents);
    // The scratch memory is a temporary that lives until the whole condition has been evaluated,
    // so it outlasts the call.
    if (!mesh.updatePose(events, std::make_unique_for_overwrite<PoseScratch>()->bytes)) {
        return nullptr;
    }
    mesh.root->updateWorldMatrix();
    return root;
}

bool AvatarPass::draw(asset::AssetRoot const& asset, gfx::camera::SceneCamera const& sceneCamera,
                      RenderTarget& target, gfx::Color const& background) {
    // Depth and colour are bound together, so size and sample count are those of the target.
    auto const depth = RenderTarget::create(target.getWidth(), target.getHeight(), RenderTarget::D16,
                                            RenderTarget::FourSamples, RenderTarget::NotRebuilt);
    if (!depth) {
        return false;
    }
    gfx::rhw::Device& device = *gfx::rhw::Device::instance();
    cam::Camera camera;
    camera.setNear(nearPlane);
    camera.setFar(farPlane);
    sceneCamera.applyTo(camera, device.getViewport());

    bool const isBound = device.setRenderTarget(&target, depth.get());
    if (isBound) {
        device.clear(device.ClearColor | device.ClearDepth, background.toArgb(), 1, 0);
        _lights.addLights(asset.data->lights);
        _lights.apply(&camera);
        _enqueue(*asset.mesh);
        _queue.render(&camera);
        // `_lights` outlives this call, so lights left in it would also shine on the next asset.
        _lights.removeLights(asset.data->lights);
    }
    device.resetRenderTargets();
    return isBound;
}

void AvatarPass::_enqueue(mesh::Mesh const& mesh) {
    for (mesh::SubMesh const& subMesh : mesh.subMeshes) {
        for (gfx::RenderItem const& item : subMesh.renderItems()) {
            if (subMesh.isVisible() && (item.flags & gfx::RenderItem::Drawn) != 0) {
                _queue.add(item);
            }
        }
    }
}

} // namespace avatar

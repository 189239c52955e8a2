/*
 * Loads, clones and applies the cameras of assets. A `SceneCamera` only holds settings; `applyTo`
 * copies them, with the current world matrix of the node, into a `cam::Camera`, so it has to be
 * called again after the node moves.
 */
#include "gfx/camera/SceneCamera.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

DATACOMPILE_REGISTER(gfx::camera::SceneCamera);

namespace gfx::camera {

// The size can stay 0, as `applyTo` reads it only for an orthographic camera.
SceneCamera::SceneCamera(SceneNode& node, float fov, float aspect)
    : fov(fov), aspect(aspect), node(&node), projection(Perspective), size(0) {}

SceneCamera::SceneCamera(datacompile::Input& in) {
    IMAGE_LAYOUT(SceneCamera, 24, (fov, 4), (aspect, 8), (node, 12), (projection, 16), (size, 20));
    in.relocate(node);
    in.record(this);
}

SceneCamera::SceneCamera(SceneCamera const& source, datainstance::PointerTranslator& translator)
    : SceneCamera(source) {
    // The member copy still points to the source's node; this swaps in the clone's own.
    node = datainstance::cloneRef(source.node, translator);
}

void SceneCamera::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(node, translator);
}

void SceneCamera::applyTo(cam::Camera& camera, rhw::Viewport const& viewport) const {
    camera.setTransform(node->getWorldMatrix());
    if (isOrthographic()) {
        float const heightOverWidth =
            static_cast<float>(viewport.height) / static_cast<float>(viewport.width);
        camera.setAspect(heightOverWidth);
        camera.setOrthographic(size, heightOverWidth);
    } else {
        camera.setCustomProjection(nullptr);
        camera.setFov(fov);
        camera.setAspect(aspect);
    }
}

} // namespace gfx::camera

/*
 * Draws a textured quad that is turned to the camera each time the render event comes. The look is
 * fixed at creation; the corners and the matrix are worked out anew for every camera passed in.
 * Each billboard owns its material, and it is drawn from construction to destruction through its
 * connection to the event.
 */
#include "game/vfx/Billboard.h"

#include "cam/Camera.h"
#include "game/ap/textures/TextureStore.h"
#include "game/gm/FrameEvents.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "ovs/Log.h"

namespace vfx {

using gfx::PolyRenderer;

Billboard* Billboard::create(char const* textureName, math::Vector3 const& position, float width,
                             float height, bool isAdditive, gfx::Color const& colour, float depthOffset) {
    ap::TextureRef const texture = ap::loadTexture(textureName);
    if (!texture.isLoaded()) {
        OVS_LOG_ERROR("vfx::Billboard") << "Failed to load texture " << textureName;
        return nullptr;
    }
    return new Billboard({position, width, height, colour.toArgb(), depthOffset}, texture, isAdditive);
}

Billboard::Billboard(Look const& look, datamng::ExtPointerData const& texture, bool isAdditive)
    : _look(look),
      _material(PolyRenderer::instance()->getDefaultMaterial()->getShader()->createMaterial()),
      _transformIndex(_material->getValidIndex("Transform")) {
    _material->setTextureRef(_material->getValidIndex("polyTexture"), texture);
    // The material is this billboard's own, made from the default one's shader, so changing its
    // state doesn't alter what others draw.
    _material->renderState().cull = gfx::CullOff;
    if (isAdditive) {
        _material->renderState().blend = gfx::blendAdditive;
    }
    gm::RenderEvent::instance()->connect(this, &Billboard::render);
}

Billboard::~Billboard() {
    gm::RenderEvent::instance()->disconnect(this, &Billboard::render);
}

void Billboard::render(cam::Camera* camera) {
    // The camera's back vector points from the scene to the viewer, so a positive offset brings
    // the quad nearer.
    math::Vector3 const centre = _look.position + camera->getBack() * _look.depthOffset;
    auto const corner = [&](float u, float v) {
        // Texture coordinates from 0 to 1 become offsets of half a side either way: with a width
        // of 4, u = 0 gives -2 and u = 1 gives +2.
        math::Vector3 const place = centre + camera->getRight() * (_look.width * (u - 0.5f)) +
                                    camera->getUp() * (_look.height * (v - 0.5f));
        return PolyRenderer::Vertex{place.x, place.y, place.z, _look.colour, u, v};
    };
    // The corners go round the edge, as a fan needs: it draws 0-1-2 and 0-2-3. Another order would
    // fold the quad.
    PolyRenderer::Vertex const corners[] = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
    // The corners are already in world space, so view and projection are all that is left to
    // apply.
    _material->setMatrices(_transformIndex, &camera->getViewProjection(), 1);
    PolyRenderer::instance()->draw(corners, std::size(corners), PolyRenderer::TriangleFan, _material.get());
}

} // namespace vfx

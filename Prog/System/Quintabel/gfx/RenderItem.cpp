/*
 * Loads, copies, ranks and draws one item. Drawing applies the material, hands its shader the
 * camera and the node's world matrix, and then draws the geometry.
 */
#include "gfx/RenderItem.h"

#include "cam/Camera.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "gfx/geo/Geometry.h"

DATACOMPILE_REGISTER(gfx::RenderItem);

namespace gfx {

RenderItem::RenderItem(datacompile::Input& in) {
    in.relocate(material);
    in.relocate(geometry);
    in.relocate(node);
    in.record(this);
}

RenderItem::RenderItem(RenderItem const& source, datainstance::PointerTranslator& translator)
    : material(datainstance::cloneRef(source.material, translator)),
      geometry(source.geometry),
      node(datainstance::cloneRef(source.node, translator)),
      flags(source.flags) {}

// Leaves the geometry alone, because the copy constructor took over the source's pointer without
// cloning it.
void RenderItem::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(material, translator);
    datainstance::destroyRef(node, translator);
}

void RenderItem::draw(cam::Camera const& camera, uint32_t pass) const {
    // Held until the geometry is drawn, so that no other holder changes the GL state in between.
    // The shader takes it again, so it must allow nesting.
    ios::oes20::Lock const lock;
    if (material->apply(pass)) {
        material->getShader()->setCamera(camera);
        material->getShader()->setTransform(node->getWorldMatrix(), camera);
        geometry->draw();
    }
}

float RenderItem::sortDistance(cam::Camera const& camera) const {
    math::Vector3 const middle = (geometry->bounds.min + geometry->bounds.max) * 0.5f;
    // The bias adds to a square: distance 3 with bias 2 gives 11.
    return math::lengthSquared(transformPoint(middle, node->getWorldMatrix()) - camera.getPosition()) +
           node->getSortBias();
}

} // namespace gfx

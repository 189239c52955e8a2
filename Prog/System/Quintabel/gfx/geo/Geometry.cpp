/*
 * Keeps the vertices and indices of a mesh in memory and copies them into GL buffers for drawing.
 * The copies are made once the image object is set up and again on each reload, so the arrays must
 * stay after the upload.
 */
#include "gfx/geo/Geometry.h"

#include "datacompile/AutoRegister.h"
#include "gfx/geo/ios/VertexBufferObject.h"
#include "gfx/rhw/Device.h"

#include <algorithm>

DATACOMPILE_REGISTER(gfx::geo::Geometry);

namespace gfx::geo {

namespace oes20 = gfx::ios::oes20;

Geometry::Geometry(datacompile::Input& in) : vertices(in), indices(in) {
    IMAGE_LAYOUT(Geometry, 160, (bounds, 16), (layout, 48), (vertices, 116), (indices, 124));
    in.record(this);
}

void Geometry::draw() const {
    // There are no buffers after an unload, or when the mesh was loaded without a device.
    if (_vertexBuffer.name() == 0) {
        return;
    }
    ios::VertexBufferObject const source(layout, _vertexBuffer.name(), _indexBuffer.name());
    oes20::setVertexObject(&source);
    oes20::drawIndexed(0, indices.size());
}

int Geometry::unload() {
    _vertexBuffer.release();
    _indexBuffer.release();
    return 0;
}

int Geometry::reload() {
    // Tools read meshes without a device.
    if (rhw::Device::instance()) {
        _vertexBuffer.createStatic(vertices);
        _indexBuffer.createStatic(std::as_bytes(std::span(indices)));
    }
    return 0;
}

bool Geometry::_Validator() const {
    if (!layout.isValid()) {
        return false;
    }
    // A valid layout has a stride of at least 4, so this can't divide by 0. The division rounds
    // down: 100 bytes at a stride of 24 make 4 vertices, and index 4 is refused.
    uint32_t const vertexCount = vertices.size() / layout.stride();
    return std::ranges::all_of(indices, [vertexCount](uint16_t index) { return index < vertexCount; });
}

void Geometry::_PostCreator() {
    ResourceUnloader::addResource(this);
    reload();
}

void Geometry::_Destructor() {
    // Leaves the list first, so that no later reload can reach this object.
    ResourceUnloader::removeResource(this);
    unload();
}

} // namespace gfx::geo

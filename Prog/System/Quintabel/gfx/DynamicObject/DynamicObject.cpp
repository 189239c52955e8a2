/*
 * Keeps vertices in ordinary memory and mirrors them in a graphics buffer that can be dropped and
 * made again. A caller sets the layout, locks, writes, and unlocks with a count, which uploads the
 * vertices for `draw`. Unloading releases only the buffer; reloading creates it and uploads from
 * the storage.
 */
#include "gfx/DynamicObject/DynamicObject.h"

#include "gfx/geo/ios/VertexBufferObject.h"

#include <algorithm>
#include <utility>

namespace gfx {

namespace oes20 = ios::oes20;

DynamicObject::DynamicObject(uint32_t vertexBytes, Primitive primitive)
    : _primitive(primitive), _storage(vertexBytes) {
    ResourceUnloader::addResource(this);
    reload();
}

DynamicObject::~DynamicObject() {
    ResourceUnloader::removeResource(this);
}

void DynamicObject::setVertexLayout(geo::VertexLayout const& layout) {
    _layout = layout;
    _vertexCount = 0;
}

void* DynamicObject::lockVertices() {
    return std::exchange(_isLocked, true) ? nullptr : _storage.data();
}

void DynamicObject::unlockVertices(uint32_t vertexCount) {
    // 1000 bytes at a stride of 24 hold 41 vertices, so a count of 50 becomes 41. A stride of 0
    // gives 0 instead of a division by zero.
    size_t const capacity = _layout.stride() != 0 ? _storage.size() / _layout.stride() : 0;
    _vertexCount = static_cast<uint32_t>(std::min<size_t>(vertexCount, capacity));
    _isLocked = false;
    _upload();
}

void DynamicObject::draw() const {
    using enum oes20::Topology;
    // Indexed by `Primitive`, so it must keep that enum's order.
    constexpr oes20::Topology topologies[] = {Triangles, TriangleFan, TriangleStrip, Points};
    if (_vertexCount == 0 || _buffer.name() == 0) {
        return;
    }
    geo::ios::VertexBufferObject const source(_layout, _buffer.name(), 0);
    oes20::setVertexObject(&source);
    oes20::drawVertices(topologies[_primitive], _vertexCount);
}

int DynamicObject::unload() {
    _buffer.release();
    return 0;
}

int DynamicObject::reload() {
    _buffer.createDynamic(_storage.size());
    _upload();
    return 0;
}

void DynamicObject::_upload() {
    _buffer.update(0, std::span(_storage).first(_vertexCount * _layout.stride()));
}

} // namespace gfx

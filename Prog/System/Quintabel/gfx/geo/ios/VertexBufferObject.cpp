/*
 * Describes vertices to GL by pointing an attribute array at each part of the layout, at the
 * locations that `attributeLocation` fixes and that `Program` binds before linking, so one setup
 * fits all programs.
 */
#include "gfx/geo/ios/VertexBufferObject.h"

#include "gfx/geo/AttributeFormat.h"

namespace gfx::geo::ios {

uint32_t VertexBufferObject::bind() const {
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    uint32_t locations = 0;
    for (VertexLayout::Attribute const& attribute : _layout->attributes()) {
        AttributeFormat const format = AttributeFormat::of(attribute.type);
        uint32_t const location = attributeLocation(attribute.semantic, attribute.set);
        // Without memory of the caller's, GL takes the address as an offset into the buffer.
        uintptr_t const address = reinterpret_cast<uintptr_t>(_memory) + attribute.offset;
        glVertexAttribPointer(location, format.components, format.componentType, format.isNormalized,
                              _layout->stride(), reinterpret_cast<void const*>(address));
        glEnableVertexAttribArray(location);
        // Position, Normal and Texcoord0 set bits 0, 1 and 3, which makes the mask 11.
        locations |= 1u << location;
    }
    return locations;
}

uint32_t attributeLocation(Semantic semantic, uint32_t set) {
    switch (semantic) {
    case Position:
        return 0;
    case Normal:
        return 1;
    case Color:
        return 2;
    default:
        // Sets follow the three fixed locations, so Texcoord2 is at 5.
        return 3 + set;
    }
}

} // namespace gfx::geo::ios

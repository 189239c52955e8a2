#pragma once

#include "gfx/geo/VertexLayout.h"

#include <GLES2/gl2.h>

namespace gfx::geo {

/// A data type as GL sees it.
struct AttributeFormat {
    /// Its size is 0 for an unknown type.
    static constexpr AttributeFormat of(DataType type) {
        switch (type) {
        case Float2:
            return {2, GL_FLOAT, false, 8};
        case Float3:
            return {3, GL_FLOAT, false, 12};
        case PackedColor:
        case UByte4N:
            return {4, GL_UNSIGNED_BYTE, true, 4};
        case UShort2N:
            return {2, GL_UNSIGNED_SHORT, true, 4};
        case UShort4N:
            return {4, GL_UNSIGNED_SHORT, true, 8};
        case Short4:
            return {4, GL_SHORT, false, 8};
        }
        return {};
    }

    GLint components;
    GLenum componentType;
    bool isNormalized;
    uint32_t size;
};

} // namespace gfx::geo

/*
 * Wraps the life of one GL buffer, from creation through updates to release, each under the GL
 * lock. A name of 0 means that there is no buffer, and the methods test for it.
 */
#include "gfx/geo/Buffer.h"

#include <GLES2/gl2.h>

namespace gfx::geo {

namespace oes20 = gfx::ios::oes20;

void Buffer::createStatic(std::span<std::byte const> contents) {
    _create(contents.size(), contents.data(), GL_STATIC_DRAW);
}

void Buffer::createDynamic(size_t size) {
    // Null contents only reserve the storage; its bytes are undefined until `update` writes them.
    _create(size, nullptr, GL_DYNAMIC_DRAW);
}

void Buffer::update(size_t offset, std::span<std::byte const> bytes) {
    oes20::Lock const lock;
    if (_name != 0) {
        glBindBuffer(_target(), _name);
        glBufferSubData(_target(), offset, bytes.size(), bytes.data());
    }
}

void Buffer::release() {
    oes20::Lock const lock;
    if (_name != 0) {
        glDeleteBuffers(1, &_name);
        // Clearing the name lets the destructor run after an explicit release without deleting
        // twice.
        _name = 0;
    }
}

void Buffer::_create(size_t size, void const* contents, uint32_t usage) {
    oes20::Lock const lock;
    // An existing name is kept, since `glBufferData` replaces the storage behind it.
    if (_name == 0) {
        glGenBuffers(1, &_name);
    }
    glBindBuffer(_target(), _name);
    glBufferData(_target(), size, contents, usage);
}

uint32_t Buffer::_target() const {
    return _kind == Vertices ? GL_ARRAY_BUFFER : GL_ELEMENT_ARRAY_BUFFER;
}

} // namespace gfx::geo

/*
 * Manages the GL storage behind render targets, which is a texture for those made `AsTexture` and
 * a renderbuffer for the others. `create` checks the request, makes the storage and only then
 * registers the target for unloading. `unload` and `reload` drop and remake that storage while the
 * object itself, its size and its format stay. `Device` attaches the storage to a framebuffer when
 * the target is bound.
 */
#include "gfx/rhw/RenderTarget.h"

#include "gfx/LogChannel.h"
#include "gfx/rhw/Device.h"
#include "gfx/tex/RuntimeTexture.h"
#include "ovs/Log.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

namespace gfx::rhw {
namespace {

/// 0 for a format that we don't have.
GLenum renderBufferFormat(uint32_t format) {
    switch (format) {
    case RenderTarget::R8G8B8A8:
        return GL_RGBA8_OES;
    case RenderTarget::D24S8:
        return GL_DEPTH24_STENCIL8_OES;
    case RenderTarget::D16:
        return GL_DEPTH_COMPONENT16;
    default:
        return 0;
    }
}

// Refuses depth formats with `AsTexture`, so a target with a texture is always a colour one. If GL
// gives no limit, `largest` stays 0 and nothing passes.
bool isPossible(uint32_t width, uint32_t height, uint32_t format, uint32_t flags) {
    GLint largest = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &largest);
    return tex::Texture::isPossibleSize(width, height) &&
           std::max(width, height) <= static_cast<uint32_t>(largest) && renderBufferFormat(format) != 0 &&
           (format == RenderTarget::R8G8B8A8 || !(flags & RenderTarget::AsTexture));
}

} // namespace

std::unique_ptr<RenderTarget> RenderTarget::create(uint32_t width, uint32_t height, uint32_t format, uint32_t,
                                                   uint32_t flags) {
    if (isPossible(width, height, format, flags)) {
        std::unique_ptr<RenderTarget> target(new RenderTarget(width, height, format, flags));
        // On failure the target is destroyed at the end of this block, and its destructor deletes
        // a renderbuffer that got a name but no memory.
        if (target->_createStorage()) {
            ResourceUnloader::addResource(target.get());
            return target;
        }
    }
    OVS_LOG_ERROR(logChannel) << "cannot create a render target of " << width << 'x' << height
                              << " in format " << format;
    return nullptr;
}

RenderTarget::RenderTarget(uint32_t width, uint32_t height, uint32_t format, uint32_t flags)
    : _width(width), _height(height), _format(format), _flags(flags) {
    if (flags & AsTexture) {
        _texture = std::make_unique<tex::RuntimeTexture>(width, height, "RenderTarget", nullptr);
    }
}

RenderTarget::~RenderTarget() {
    ResourceUnloader::removeResource(this);
    unload();
}

tex::Texture* RenderTarget::getTexture() const {
    return _texture.get();
}

int RenderTarget::unload() {
    // Makes a second call harmless, such as the destructor's after a stay in the background.
    if (!_hasStorage()) {
        return 0;
    }
    // The target must be unbound before its storage goes. There may be no device, and then there
    // is no binding to undo.
    if (Device* const device = Device::instance()) {
        device->_forget(*this);
    }
    if (_texture) {
        return _texture->unload();
    }
    ios::oes20::Lock const lock;
    glDeleteRenderbuffers(1, &_renderBuffer);
    _renderBuffer = 0;
    return 0;
}

int RenderTarget::reload() {
    // The order matters: storage is made only if the flag allows it and none exists. A target left
    // without storage is refused by `Device::_bindFramebuffer`.
    if (!(_flags & NotRebuilt) && !_hasStorage() && !_createStorage()) {
        OVS_LOG_ERROR(logChannel) << "cannot rebuild a render target of " << _width << 'x' << _height;
    }
    return 0;
}

bool RenderTarget::_hasStorage() const {
    return _texture ? _texture->getGlName() != 0 : _renderBuffer != 0;
}

bool RenderTarget::_createStorage() {
    if (_texture) {
        _texture->reload();
        return _hasStorage();
    }
    ios::oes20::Lock const lock;
    glGenRenderbuffers(1, &_renderBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, _renderBuffer);
    glRenderbufferStorage(GL_RENDERBUFFER, renderBufferFormat(_format), _width, _height);

    // Asking for the result leaves other callers' GL errors alone.
    GLint width = 0;
    // A new renderbuffer has width 0 and keeps it if GL could not allocate the storage.
    glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_WIDTH, &width);
    glBindRenderbuffer(GL_RENDERBUFFER, 0);
    return width != 0;
}

// Acts on whichever framebuffer is bound, so `Device` binds its own first.
void RenderTarget::_attach() const {
    if (_texture) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->getGlName(), 0);
        return;
    }
    GLenum const attachment = _isDepth() ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, _renderBuffer);
    // OpenGL ES 2 has no joint attachment point for depth and stencil, so the one renderbuffer is
    // attached twice.
    if (_format == D24S8) {
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _renderBuffer);
    }
}

} // namespace gfx::rhw

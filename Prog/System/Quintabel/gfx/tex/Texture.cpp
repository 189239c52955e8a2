/*
 * Brings the texels of a texture to GL and takes them away again. The image hooks register a
 * loaded record with ResourceUnloader and upload it at once, from its own image or from a separate
 * file. The GL name is also the state: 0 means that nothing is uploaded, so `unload` and `reload`
 * can be repeated. Both upload paths end in `_upload`, which leaves the name at 0 when the driver
 * refuses the size or format.
 */
#include "gfx/tex/Texture.h"

#include "cstl/WeakHandle.h"
#include "datacompile/AutoRegister.h"
#include "fs/async/FileHandle.h"
#include "gfx/LogChannel.h"
#include "gfx/rhw/Device.h"
#include "gfx/tex/TextureFiles.h"
#include "ovs/Log.h"

#include <GLES2/gl2.h>

DATACOMPILE_REGISTER(gfx::tex::Texture);

namespace gfx::tex {

namespace oes20 = gfx::ios::oes20;

Texture::Texture(datacompile::Input& in) : _texels(in) {
    IMAGE_LAYOUT(Texture, 36, (_width, 12), (_height, 14), (_format, 16), (_name, 20), (_texels, 24));
    in.relocateString(_name);
    in.record(this);
}

Texture::Texture(uint16_t width, uint16_t height)
    : _width(width), _height(height), _format(PixelFormat::Rgba8), _name("") {}

// The limit is also capped at 65535, because sizes are stored in 16 bits. If the query writes
// nothing, the limit stays 0 and no size passes.
bool Texture::isPossibleSize(uint32_t width, uint32_t height) {
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    uint32_t const limit = std::min<uint32_t>(largest, UINT16_MAX);
    return width >= 1 && height >= 1 && width <= limit && height <= limit;
}

int Texture::unload() {
    oes20::Lock const lock;
    if (_glName != 0) {
        glDeleteTextures(1, &_glName);
        _glName = 0;
    }
    return 0;
}

int Texture::reload() {
    // Tools read textures without a device.
    if (_glName != 0 || !rhw::Device::instance()) {
        return 0;
    }
    if (_texels.empty()) {
        _uploadFromFile();
    } else {
        _upload(_texels);
    }
    return 0;
}

bool Texture::_Validator() const {
    // The format must be checked before `pictureBytes`, which indexes a table with it.
    return _name && _width != 0 && _height != 0 && _format < PixelFormat::Count &&
           (_texels.empty() || _texels.size() == pictureBytes(_format, _width, _height));
}

void Texture::_PostCreator() {
    ResourceUnloader::addResource(this);
    reload();
}

void Texture::_Destructor() {
    // Leaves the unloader first, so that it can't reload a texture that is being destroyed.
    ResourceUnloader::removeResource(this);
    _retire();
}

void Texture::_upload(std::span<std::byte const> texels) {
    if (!isPossibleSize(_width, _height) || !isSupported(_format)) {
        OVS_LOG_ERROR(logChannel) << "the driver doesn't take the size or the format of texture " << _name;
        return;
    }
    oes20::Lock const lock;
    // Overwrites the name, so callers must come here only while it is 0; `reload` checks that.
    glGenTextures(1, &_glName);
    glBindTexture(GL_TEXTURE_2D, _glName);
    // Only level 0 is uploaded, and GL's default minifying filter would need mipmaps. Clamping
    // lets OpenGL ES 2.0 sample sizes that aren't powers of two.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    uploadPicture(_format, _width, _height, texels);
}

// One lock spans both steps, so no other holder of it sees a texture without GL side whose handles
// still live. `unload` takes the lock again, so it must allow nesting.
void Texture::_retire() {
    oes20::Lock const lock;
    Texture::unload();
    cstl::notifyDestroyed(this);
}

void Texture::_uploadFromFile() {
    std::string const path = texelPath(_name);
    auto const file = fs::async::readWholeFile(path.c_str());
    if (!file) {
        OVS_LOG_ERROR(logChannel) << "cannot read texture data: " << path.c_str();
        return;
    }
    TexelFileHeader const expected{TexelFileHeader::expectedMarker, _width, _height, _format};
    // The size is compared first, so that memcmp has a whole header to read. A 64 by 64 Etc1
    // texture needs 12 + 16 * 16 * 8 = 2060 bytes.
    if (file->size() != sizeof(expected) + pictureBytes(_format, _width, _height) ||
        std::memcmp(file->data(), &expected, sizeof(expected)) != 0) {
        OVS_LOG_ERROR(logChannel) << "damaged texture data: " << path.c_str();
        return;
    }
    _upload(std::span(*file).subspan(sizeof(expected)));
}

} // namespace gfx::tex

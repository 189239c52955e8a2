#pragma once

#include "cstl/ArrayDynamicBase.h"
#include "gfx/ResourceUnloader.h"
#include "gfx/ios/oes20.h"
#include "gfx/tex/PixelFormat.h"

#include <span>

namespace builder {
class TextureBuilder;
}

namespace gfx::tex {

/// A picture that GL can sample, with its top row at v = 0. Load one with
/// `datamng::loadFile<Texture>("Textures/name.tex")`, or have `CommonTexture` make one.
///
/// A loaded texture is only a record: its texels are read from a file of their own when it is loaded, and
/// again after the background. When they are missing or damaged it logs, and draws as if there were no
/// texture.
class Texture : public IUnloadableResource {
public:
    explicit Texture(datacompile::Input& in);
    Texture(Texture const&) = delete;
    Texture& operator=(Texture const&) = delete;

    /// Whether GL takes a texture of this size.
    static bool isPossibleSize(uint32_t width, uint32_t height);

    uint16_t getWidth() const { return _width; }
    uint16_t getHeight() const { return _height; }
    char const* getName() const { return _name; }
    PixelFormat getFormat() const { return _format; }

    /// 0 while GL has no texels for it.
    gfx::ios::oes20::Name getGlName() const { return _glName; }

    int unload() override;
    int reload() override;

    /// Image hooks.
    bool _Validator() const;
    void _PostCreator();
    void _Destructor();

protected:
    Texture(uint16_t width, uint16_t height);
    ~Texture() = default;

    /// `name` must outlive the texture.
    void _setName(char const* name) { _name = name; }
    /// Logs when GL cannot take them.
    void _upload(std::span<std::byte const> texels);
    /// Frees the GL texture, and kills the handles of this one before another thread can draw with it.
    void _retire();

private:
    friend builder::TextureBuilder;

    void _uploadFromFile();

    uint16_t _width;
    uint16_t _height;
    PixelFormat _format;
    char const* _name;
    /// Empty unless the texels lie in the record's own image.
    cstl::ArrayDynamicBase<std::byte> _texels;
    gfx::ios::oes20::Name _glName = 0;
};

} // namespace gfx::tex

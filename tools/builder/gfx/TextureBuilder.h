#pragma once

#include "tools/builder/gfx/Texels.h"

namespace gfx::tex {
class Texture;
}

namespace builder {

class Image;

/// Writes one texture.
///
///     builder::TextureBuilder("button", builder::Texels::fromPng(path)).writeTo(dataFolder);
///     image.linkFile(shape.texture, "Textures/button.tex");
class TextureBuilder {
public:
    TextureBuilder(std::string name, Texels texels);

    /// Writes "Textures/<name>.tex" and "Textures/<name>.tex_data" below a folder.
    void writeTo(std::string const& folder) const;

    /// The contents of those two files.
    Bytes recordFile() const;
    Bytes texelFile() const;

    /// Adds the texture with its texels inside, so that it needs no file of its own. As the root of an
    /// in-place image this is a `gfx::tex::TextureItem`.
    gfx::tex::Texture& addTo(Image& image) const;

private:
    gfx::tex::Texture& _addRecord(Image& image) const;

    std::string _name;
    Texels _texels;
};

} // namespace builder

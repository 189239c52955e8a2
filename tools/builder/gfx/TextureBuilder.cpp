/*
 * Turns one picture into a texture record, either as a pair of files or as part of a larger image.
 * The constructor checks the picture once, and the other methods count on that. Both ways build
 * the record through `_addRecord` and differ in where the texels go: a separate file behind a
 * header of its own, or an array in the same image as the record.
 */
#include "tools/builder/gfx/TextureBuilder.h"

#include "cstl/ByteWriter.h"
#include "gfx/tex/Texture.h"
#include "gfx/tex/TextureFiles.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/Image.h"

namespace builder {

using namespace gfx::tex;

TextureBuilder::TextureBuilder(std::string name, Texels texels)
    : _name(std::move(name)), _texels(std::move(texels)) {
    if (_texels.bytes.empty() ||
        _texels.bytes.size() != pictureBytes(_texels.format, _texels.width, _texels.height)) {
        fail("the texels of " + _name + " don't fit its size and format");
    }
}

void TextureBuilder::writeTo(std::string const& folder) const {
    writeFile(folder + '/' + texturePath(_name), recordFile());
    writeFile(folder + '/' + texelPath(_name), texelFile());
}

Bytes TextureBuilder::recordFile() const {
    Image image;
    _addRecord(image);
    return dataFile(texturePath(_name), image);
}

Bytes TextureBuilder::texelFile() const {
    TexelFileHeader const header{TexelFileHeader::expectedMarker, _texels.width, _texels.height,
                                 _texels.format};
    Bytes file;
    cstl::ByteWriter(file).writeBytes(&header, sizeof(header)).writeBytes(_texels.bytes);
    return file;
}

Texture& TextureBuilder::addTo(Image& image) const {
    Texture& texture = _addRecord(image);
    // Aligned to a 32-bit word, which a plain byte array would not ask for by itself.
    image.setArray(texture._texels, _texels.bytes, alignof(uint32_t));
    return texture;
}

// Leaves `_texels` of the record alone, since `recordFile` must keep the texels out of its image.
Texture& TextureBuilder::_addRecord(Image& image) const {
    auto& texture = image.add<Texture>();
    texture._width = _texels.width;
    texture._height = _texels.height;
    texture._format = _texels.format;
    image.setText(texture._name, _name);
    return texture;
}

} // namespace builder

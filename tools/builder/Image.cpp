/*
 * Fills the parts of an image that take more than one step, such as text behind a property or a
 * bit set, and embeds a finished image in a chunk file.
 */
#include "tools/builder/Image.h"

#include "cstl/ByteWriter.h"

namespace builder {

void Image::setText(str::Prop& prop, std::string_view text) {
    auto& entry = add<str::detail::ImageEntry>();
    setText(entry.storedText, text);
    _arena.markPointer(&prop, &entry);
}

cstl::BitSet& Image::makeBits(cstl::BitSet& bits, uint32_t bitCount) {
    bits._bitCount = bitCount;
    bits._byteCount = cstl::BitSet::byteCountFor(bitCount);
    makeArray(bits._bits, bits._byteCount);
    return bits;
}

uint32_t Image::appendInPlace(Bytes& file) const {
    cstl::ByteWriter writer(file);
    writer.align(datacompile::format::headerAlignment);
    // The root's offset takes the four bytes before the image: after 10 bytes of file, it goes to
    // 12 and the image to 16.
    ImageBytes const image = write(static_cast<uint32_t>(writer.position() + sizeof(uint32_t)));
    if (!image.references.empty()) {
        fail("an image inside a chunk cannot refer to files");
    }
    writer.write(image.rootOffset).writeBytes(image.bytes);
    return std::max<uint32_t>(image.alignment, datacompile::format::headerAlignment);
}

} // namespace builder

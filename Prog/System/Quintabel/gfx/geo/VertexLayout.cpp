/*
 * Builds and checks the description of one interleaved vertex. `addAttribute` grows the stride to
 * cover each new attribute, while `isValid` applies the same rules to a layout that was filled in
 * some other way, such as from an image.
 */
#include "gfx/geo/VertexLayout.h"

#include "gfx/geo/AttributeFormat.h"

#include <algorithm>

namespace gfx::geo {
namespace {

constexpr uint32_t attributeAlignment = 4;

bool isKnown(VertexLayout::Attribute const& attribute) {
    bool const isSingle =
        attribute.semantic == Position || attribute.semantic == Normal || attribute.semantic == Color;
    // An unknown semantic has 0 sets, so every set number fails the comparison below.
    uint32_t const sets = attribute.semantic == Texcoord ? VertexLayout::maxTexcoordSets : isSingle ? 1 : 0;
    return attribute.set < sets && AttributeFormat::of(attribute.type).size != 0 &&
           attribute.offset % attributeAlignment == 0;
}

uint32_t endOf(VertexLayout::Attribute const& attribute) {
    return attribute.offset + AttributeFormat::of(attribute.type).size;
}

} // namespace

bool VertexLayout::addAttribute(Semantic semantic, uint32_t set, DataType type, uint32_t offset) {
    // Offset 0 means behind all the others: a Float3, a UByte4N and a Float2 added this way land
    // at 0, 12 and 16, with a stride of 24.
    offset = offset != 0 ? offset : _stride;
    Attribute const attribute{semantic, static_cast<uint8_t>(set), type, static_cast<uint8_t>(offset)};
    // The set and offset are stored in bytes, and comparing them with the arguments catches what
    // was cut off: an offset of 256 would become 0.
    if (_count == maxAttributes || attribute.set != set || attribute.offset != offset ||
        !isKnown(attribute)) {
        return false;
    }
    _attributes[_count++] = attribute;
    _stride = static_cast<uint16_t>(std::max<uint32_t>(_stride, endOf(attribute)));
    return true;
}

bool VertexLayout::isValid() const {
    auto const fits = [this](Attribute const& attribute) {
        return isKnown(attribute) && endOf(attribute) <= _stride;
    };
    // The count is checked before the attributes are walked, as a stored one may exceed the array.
    return _count >= 1 && _count <= maxAttributes && _stride % attributeAlignment == 0 &&
           std::ranges::all_of(attributes(), fits);
}

} // namespace gfx::geo

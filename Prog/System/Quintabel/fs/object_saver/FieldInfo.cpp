#include "fs/object_saver/FieldInfo.h"

#include "fs/object_saver/AggregateInfo.h"

#include <algorithm>

namespace fs::object_saver {

bool FieldChain::fixUpFields(IObjWriter& writer) {
    return std::ranges::all_of(_fields, [&](auto const& field) { return field->fixUp(writer); });
}

bool FieldChain::_writeFields(IObjWriter& writer) {
    return std::ranges::all_of(_fields, [&](auto const& field) { return field->write(writer); });
}

uint32_t FieldChain::_firstAlignment(PlatformInfo const& platform) const {
    return _fields.empty() ? 1 : _fields.front()->getAlignment(platform);
}

bool FieldInfoObjectRef::fixUp(IObjWriter& writer) {
    // The later members of a union are never written, and so have nothing to fix.
    if (!_position) {
        return true;
    }
    return _target.getPosition() &&
           writer.writeDWordAt(static_cast<uint32_t>(*_target.getPosition()), *_position);
}

bool FieldInfoObjectRef::_writeContents(IObjWriter& writer) {
    if (!writer.isMeasuring()) {
        _position = writer.getPosition();
    }
    return FieldInfoPointer::_writeContents(writer);
}

uint32_t FieldInfoObjectEmd::getAlignment(PlatformInfo const& platform) const {
    return _aggregate.getAlignment(platform);
}

bool FieldInfoObjectEmd::fixUp(IObjWriter& writer) {
    return _aggregate.fixUpFields(writer);
}

bool FieldInfoObjectEmd::_writeContents(IObjWriter& writer) {
    return _aggregate.write(writer);
}

FieldInfoObjectInh::FieldInfoObjectInh(ObjectInfo& base) : FieldInfoObjectEmd(base), _base(base) {}

uint32_t FieldInfoObjectInh::getAlignment(PlatformInfo const& platform) const {
    return std::max(_base.getAlignment(platform), suppliesVirtualTable() ? platform.pointerAlignment : 1);
}

bool FieldInfoObjectInh::suppliesVirtualTable() const {
    return _base.hasVirtualTable();
}

bool FieldInfoObjectInh::_writeContents(IObjWriter& writer) {
    return (writer.isMeasuring() || !_base.getPosition()) && FieldInfoObjectEmd::_writeContents(writer);
}

} // namespace fs::object_saver

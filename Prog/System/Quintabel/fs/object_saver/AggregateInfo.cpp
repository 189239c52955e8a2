#include "fs/object_saver/AggregateInfo.h"

#include <algorithm>

namespace fs::object_saver {

uint32_t AggregateInfo::getAlignment(PlatformInfo const& platform) const {
    uint32_t alignment = platform.aggregateAlignment;
    for (auto const& field : _fields) {
        alignment = std::max(alignment, field->getAlignment(platform));
    }
    return alignment;
}

bool AggregateInfo::write(IObjWriter& writer) {
    return _writeFields(writer) && writer.align(getAlignment(writer.platform()));
}

bool ObjectInfo::write(IObjWriter& writer) {
    if (!writer.isMeasuring()) {
        _position = writer.getPosition();
    }
    bool const needsPlaceholder =
        _hasVirtualTable && (_fields.empty() || !_fields.front()->suppliesVirtualTable());
    return writer.writeZeros(needsPlaceholder ? writer.platform().virtualTableSize : 0) &&
           AggregateInfo::write(writer);
}

bool UnionInfo::write(IObjWriter& writer) {
    uint64_t end = writer.getPosition();
    for (auto const& member : _fields) {
        ObjSizeCalculator size(writer.platform());
        if (member->write(size)) {
            end = std::max(end, writer.getPosition() + size.getPosition());
        }
    }
    if (!_fields.empty() && !_fields.front()->write(writer)) {
        return false;
    }
    return writer.getPosition() >= end || writer.writeZeros(static_cast<size_t>(end - writer.getPosition()));
}

} // namespace fs::object_saver

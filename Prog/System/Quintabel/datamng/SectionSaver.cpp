#include "datamng/SectionSaver.h"

#include "datamng/ExtPtr.h"
#include "fs/FileStream.h"
#include "ovs/Log.h"

namespace datamng {

void SectionSaver::write(void const* data, size_t size) {
    _stream.WriteRaw(data, size);
}

uint32_t SectionSaver::getPosition() {
    return static_cast<uint32_t>(_stream.Tell());
}

void SectionSaver::setPosition(uint32_t position) {
    _stream.Seek(position, fs::FS_SEEK_SET);
}

void SectionSaver::onObject(void const* object, uint32_t outputPosition, rtti::TypeId typeId) {
    if (typeId != rtti::typeId<ExtPointerData>) {
        return;
    }
    auto const& pointer = *static_cast<ExtPointerData const*>(object);
    if (char const* const fileName = pointer.getFileName()) {
        _references.push_back({fileName, outputPosition});
    } else if (!pointer.isNull()) {
        OVS_LOG_ERROR("SectionSaver") << "Attempt to save data ExtPtr to section `" << _name.c_str()
                                      << "`. Such pointer will be null on import";
    }
}

} // namespace datamng

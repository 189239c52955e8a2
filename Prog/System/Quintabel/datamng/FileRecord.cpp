#include "datamng/FileRecord.h"

#include "datamng/SectionData.h"

#include <cstring>

namespace datamng {

FileRecord::FileRecord(char const* name, mem::PoolPtr const& namePool) {
    auto const size = static_cast<uint32_t>(std::strlen(name) + 1);
    if (_name.setCapacity(size, namePool)) {
        _name.resize(size);
        std::memcpy(_name.data(), name, size);
    }
}

FileRecord::~FileRecord() = default;

void FileRecord::setSection(std::unique_ptr<SectionData> section) {
    // Unloading releases references, perhaps to this record, so the old data is out of reach by then.
    _section.swap(section);
}

bool FileRecord::redirect(FileRecord& target) {
    if (&target == this) {
        _redirect.reset();
        return true;
    }
    for (FileRecord const* record = &target; record; record = record->_redirect.getRecord()) {
        if (record == this) {
            return false;
        }
    }
    _redirect = ExtPointerData(&target);
    return true;
}

void FileRecord::release() {
    if (--_refCount != 0) {
        return;
    }
    if (_orphanPool) {
        mem::destroy(_orphanPool, this);
    } else {
        _dropData();
    }
}

void FileRecord::_dropData() {
    setSection(nullptr);
    _redirect.reset();
}

} // namespace datamng

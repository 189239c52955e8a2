/*
 * Implements a reference held in one word: null, a file record that it keeps a count on, or an
 * address set directly, which is tagged and not counted. Data is looked up through the record at
 * each access, so a reference to a file follows whatever section the record has at that moment.
 */
#include "datamng/ExtPtr.h"

#include "datacompile/AutoRegister.h"
#include "datamng/FileTable.h"
#include "datamng/SectionData.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(datamng::ExtPointerData);
DATACOMPILE_REGISTER(datamng::ExtPtr<char>);

namespace datamng {

ExtPointerData::ExtPointerData(FileRecord* record) : _value(reinterpret_cast<uintptr_t>(record)) {
    if (record) {
        record->addRef();
    }
}

ExtPointerData::ExtPointerData(datacompile::Input& in) {
    // The file's loader has already put the record here. Any other value is not to be trusted.
    if (_value != 0 && !in.claimExternalReference(this)) {
        _value = 0;
    }
    in.record(this);
}

ExtPointerData::ExtPointerData(ExtPointerData const& other) : ExtPointerData(other.getRecord()) {
    // A direct address has no record, so the constructor above has stored null for it. Copying the
    // word brings the tagged address over.
    _value = other._value;
}

ExtPointerData& ExtPointerData::operator=(ExtPointerData const& other) {
    // The new reference comes first: the old one may be the last to the same file, or to the file that
    // `other` lies in.
    ExtPointerData copy(other);
    std::swap(_value, copy._value);
    return *this;
}

bool ExtPointerData::assignFile(char const* name) {
    FileTable* const table = FileTable::instance();
    // A null name clears the reference and counts as success. Without a file table, or without a
    // record from it, the reference is cleared too, but the result is false.
    FileRecord* const record = name && table ? table->findOrAdd(name) : nullptr;
    *this = ExtPointerData(record);
    return record || !name;
}

void ExtPointerData::setPointer(void const* data) {
    auto const address = reinterpret_cast<uintptr_t>(data);
    if ((address & directTag) != 0) {
        OVS_LOG_ERROR("DataMng") << "Attempt to assign ExtPointer a pointer to data, which has last bit set.";
        OVS_LOG_ERROR("DataMng")
            << "DataMng uses last bit in its internal routines, so such pointers should not be used";
    }
    reset();
    // The tag tells this address from a record, and get() masks it off: 0x1000 is stored as 0x1001
    // and comes back as 0x1000.
    _value = address | directTag;
}

void ExtPointerData::reset() {
    FileRecord* const record = getRecord();
    // Cleared before the release, because giving up the last reference may unload the data that
    // this object itself lies in.
    _value = 0;
    if (record) {
        record->release();
    }
}

bool ExtPointerData::isLoaded() const {
    return _isDirect() || (!isNull() && getRecord()->section());
}

char const* ExtPointerData::getFileName() const {
    FileRecord const* const record = getRecord();
    return record ? record->name() : nullptr;
}

void* ExtPointerData::get() const {
    if (FileRecord const* const record = getRecord()) {
        SectionData const* const section = record->section();
        return section ? section->root() : nullptr;
    }
    return reinterpret_cast<void*>(_value & ~directTag);
}

// A direct address is returned untested, as it has no section to test against. For a file, the
// root is given only after post-loading and if the test accepts it. The test also gets the number
// of bytes from the root to the section's end: 60 for a section of 100 bytes with its root at 40.
void* ExtPointerData::_getChecked(RootTest isWanted) const {
    if (!getRecord()) {
        return get();
    }
    SectionData const* const section = getRecord()->section();
    if (!section || !section->isPostLoaded()) {
        return nullptr;
    }
    return isWanted(section->directory(), section->root(), section->bytes().size() - section->rootOffset())
               ? section->root()
               : nullptr;
}

} // namespace datamng

#include "datamng/FileTable.h"

#include "datamng/AsyncFileLoader.h"
#include "datamng/DataMng.h"
#include "datamng/SectionData.h"
#include "mem/CreatePool.h"
#include "ovs/Log.h"
#include "ovs/Path.h"
#include "str/CString.h"

namespace datamng {
namespace {

constexpr char const* logChannel = "DataMng";
constexpr char const* separators = "/\\";

} // namespace

FileTable::FileTable(char const* rootPrefix, uint32_t nodeCount) {
    mem::createFixedSizePool(_nodePool, "sys-datamng-avltree", nodeCount, sizeof(FileRecord),
                             mem::defaultPool());
    _records.setCapacity(nodeCount);
    setRoot(rootPrefix);
}

FileTable::~FileTable() {
    // Data and redirects hold references to other records, so they all go before any record does.
    for (FileRecord* const record : _records) {
        record->_dropData();
    }
    for (FileRecord* const record : _records) {
        if (record->refCount() == 0) {
            mem::destroy(_nodePool, record);
        } else {
            record->_orphanPool = _nodePool;
        }
    }
}

void FileTable::setRoot(char const* path) {
    _rootPrefix = path ? path : "";
    if (!_rootPrefix.empty() && ovsPathIsSeparator(_rootPrefix.back())) {
        _rootPrefix.pop_back();
    }
    if (!_rootPrefix.empty()) {
        _rootPrefix += '/';
    }
}

FileRecord* FileTable::find(char const* name) const {
    FileRecord* const* const position = _lowerBound(name);
    return position != _records.end() && ovsPathCompare((*position)->name(), name) == 0 ? *position : nullptr;
}

FileRecord* FileTable::findOrAdd(char const* name) {
    if (FileRecord* const known = find(name)) {
        return known;
    }
    FileRecord* record = _add(name);
    if (!record) {
        _forgetUnused();
        record = _add(name);
    }
    if (!record) {
        OVS_LOG_ERROR(logChannel) << "The file table has no room for " << name;
    }
    return record;
}

bool FileTable::isLoaded(char const* name) const {
    FileRecord const* const record = find(name);
    return record && record->section();
}

bool FileTable::setLoaded(char const* name, std::unique_ptr<SectionData> section) {
    FileRecord* const record = findOrAdd(name);
    if (record) {
        record->setSection(std::move(section));
    }
    return record != nullptr;
}

bool FileTable::replace(char const* name, char const* newName, bool loadNow) {
    FileRecord* const record = find(name);
    if (!record) {
        OVS_LOG_ERROR(logChannel) << "Attempted to call replace() while source file " << name
                                  << " is not loaded";
        return false;
    }
    // The new name may need the room of others, but not of this one.
    ++record->_refCount;
    FileRecord* const target = findOrAdd(newName);
    --record->_refCount;
    if (!target) {
        return false;
    }
    if (!record->redirect(*target)) {
        OVS_LOG_ERROR(logChannel) << "Replacing " << name << " with " << newName << " would close a cycle";
        return false;
    }
    if (loadNow && target != record && !target->section()) {
        AsyncFileLoader(newName).loadSync();
    }
    return true;
}

bool FileTable::makeFullPath(char const* name, char* out, size_t size) const {
    if (size == 0) {
        return false;
    }
    bool const fits = str::snprintf(out, size, "%s%s", _rootPrefix.c_str(), name) >= 0;
    if (!fits) {
        *out = '\0';
    }
    return fits;
}

bool FileTable::makeRelativePath(char const* path, char* out, size_t size) const {
    std::string_view const root =
        std::string_view(_rootPrefix).substr(0, _rootPrefix.find_last_not_of(separators) + 1);
    size_t const rootStart = std::string_view(path).find(root);
    if (rootStart == std::string_view::npos || size == 0) {
        return false;
    }
    char const* rest = path + rootStart + root.size();
    while (!root.empty() && ovsPathIsSeparator(*rest)) {
        ++rest;
    }
    str::copyTo(out, out + size, rest);
    return true;
}

FileRecord* FileTable::_add(char const* name) {
    FileRecord* const record =
        _records.full() ? nullptr : mem::create<FileRecord>(_nodePool, name, commonPool());
    if (!record || !record->name()) {
        mem::destroy(_nodePool, record);
        return nullptr;
    }
    _records.insert(const_cast<FileRecord**>(_lowerBound(name)), record);
    return record;
}

void FileTable::_forgetUnused() {
    auto const forget = [this](FileRecord* record) {
        bool const isUnused = record->_refCount == 0 && !record->_section && record->_redirect.isNull();
        if (isUnused) {
            mem::destroy(_nodePool, record);
        }
        return isUnused;
    };
    auto const forgotten = std::ranges::remove_if(_records, forget);
    _records.resize(_records.size() - static_cast<uint32_t>(forgotten.size()));
}

FileRecord* const* FileTable::_lowerBound(char const* name) const {
    return std::ranges::partition_point(
        _records, [name](FileRecord const* record) { return ovsPathCompare(record->name(), name) < 0; });
}

} // namespace datamng

#include "sbf2/LoaderFast.h"

#include "ovs/Log.h"
#include "sbf2/LoaderImp.h"
#include "str/CString.h"

namespace sbf2 {
namespace {

using Imp = _SBF_LOADER_FAST_IMP;

ImportEntry* findEntry(FileSet* fileSet, EntryHandle handle) {
    return fileSet ? fileSet->tables().find(handle) : nullptr;
}

} // namespace

SBF_LOADER_FAST::SBF_LOADER_FAST(datamng::IAllocatorMap* allocatorMap) : _allocatorMap(allocatorMap) {}

SBF_LOADER_FAST::~SBF_LOADER_FAST() {
    _clear();
}

SBF_RC SBF_LOADER_FAST::LoadPrimarySBF(char const* path) {
    if (!path) {
        return SBF_RC_FAIL;
    }
    OVS_LOG_REPORT(logChannel) << "LoadPrimarySBF: " << path;
    // The path may be the one that is about to be dropped.
    std::string const name = path;
    _clear();
    _imp = std::make_unique<Imp>(*this, name, _allocatorMap);
    return SBF_RC_IN_PROGRESS;
}

SBF_RC SBF_LOADER_FAST::UnloadPrimarySBF() {
    SBF_RC const result = _imp ? _imp->StartUnLoading() : SBF_RC_FAIL;
    if (result == SBF_RC_SUCCESS) {
        _clear();
    }
    return result;
}

SBF_RC SBF_LOADER_FAST::ProcessYield(uint32_t budgetMilliseconds) {
    if (!_imp) {
        return SBF_RC_SUCCESS;
    }
    SBF_RC const result = _imp->ProcessYield(budgetMilliseconds);
    if (_imp->stage() == Imp::Unloaded) {
        _clear();
    }
    return result;
}

SBF_RC SBF_LOADER_FAST::LoadSBFFile(int fileId) {
    return _imp ? _imp->Request(FileSet::Request::Load, fileId) : SBF_RC_FAIL;
}

SBF_RC SBF_LOADER_FAST::UnLoadSBFFile(int fileId) {
    return _imp ? _imp->Request(FileSet::Request::Unload, fileId) : SBF_RC_FAIL;
}

SBF_RC SBF_LOADER_FAST::IsPrimarySBFLoad() const {
    if (!_imp || _imp->stage() == Imp::Failed) {
        return SBF_RC_FAIL;
    }
    return _imp->stage() < Imp::Loading ? SBF_RC_IN_PROGRESS : SBF_RC_SUCCESS;
}

SBF_RC SBF_LOADER_FAST::IsLoaderIdle() const {
    if (!_imp || _imp->stage() == Imp::Ready) {
        return SBF_RC_SUCCESS;
    }
    return _imp->stage() == Imp::Failed ? SBF_RC_FAIL : SBF_RC_IN_PROGRESS;
}

bool SBF_LOADER_FAST::isParseQueueEmpty() const {
    return !_fileSet() || _fileSet()->isParseQueueEmpty();
}

bool SBF_LOADER_FAST::isStalled() const {
    return _imp && _imp->stage() == Imp::Loading && _fileSet()->isStalled();
}

char const* SBF_LOADER_FAST::GetPrimarySBFName() const {
    return _imp ? _imp->path() : nullptr;
}

int SBF_LOADER_FAST::GetFileCount() const {
    return _fileSet() ? static_cast<int>(_fileSet()->tables().files.size()) : 0;
}

FILE_INFO const* SBF_LOADER_FAST::GetFileInfo(int fileId) const {
    return fileId >= 0 && fileId < GetFileCount() ? &_fileSet()->tables().files[fileId] : nullptr;
}

int SBF_LOADER_FAST::FindFileName(char const* name) const {
    for (int id = 0; name && id < GetFileCount(); ++id) {
        if (str::equalsI(GetFileInfo(id)->name, name)) {
            return id;
        }
    }
    return noFile;
}

void SBF_LOADER_FAST::SetEntryObject(EntryHandle handle, void* object) {
    if (ImportEntry* const entry = findEntry(_fileSet(), handle)) {
        entry->object = object;
    }
}

void* SBF_LOADER_FAST::GetEntryObject(EntryHandle handle) const {
    ImportEntry const* const entry = findEntry(_fileSet(), handle);
    return entry ? entry->object : nullptr;
}

bool SBF_LOADER_FAST::GetEntryData(EntryHandle handle, std::span<std::byte>& data) const {
    ImportEntry const* const entry = findEntry(_fileSet(), handle);
    if (!entry || entry->state != ImportEntry::Imported) {
        return false;
    }
    data = _fileSet()->importing().dataOf(*entry);
    return true;
}

FileSet* SBF_LOADER_FAST::_fileSet() const {
    return _imp ? _imp->fileSet() : nullptr;
}

void SBF_LOADER_FAST::_clear() {
    if (_imp) {
        _imp->unloadEntries();
        _imp.reset();
    }
}

} // namespace sbf2

/*
 * Moves files through reading, import and unloading in small steps. Each step() advances the read
 * in progress, then one load or unload, then one queued request, going on to the next only when
 * the one before has nothing under way. Unless one of these fails, it then imports from the files
 * in _parseQueue. A file enters that queue when its read starts or its import resumes, and leaves
 * it once it is imported or sent to unload. Requesting an entry also requests the entries that it
 * references and the files that hold them.
 */
#include "sbf2/FileSet.h"

#include "ovs/Log.h"
#include "thread/Clock.h"

namespace sbf2 {
namespace {

/// `name` in the folder of `primaryPath`; each leading "../" leaves one folder.
std::string pathOf(std::string_view primaryPath, std::string_view name) {
    constexpr std::string_view separators = "/\\";
    std::string_view folder = primaryPath.substr(0, primaryPath.find_last_of(separators) + 1);
    // For "data/maps/main.sbf" and "../x.sbf" the folder "data/maps/" becomes "data/", and the
    // result is "data/x.sbf". Once no folder is left to leave, the remaining "../" stays in the
    // name.
    while ((name.starts_with("../") || name.starts_with("..\\")) && folder.size() > 1) {
        folder.remove_suffix(1);
        folder = folder.substr(0, folder.find_last_of(separators) + 1);
        name.remove_prefix(sizeof("../") - 1);
    }
    return std::string(folder).append(name);
}

bool isLeaving(FILE_INFO const& file) {
    return file.state >= FILE_INFO::UnloadRequested;
}

} // namespace

FileSet::FileSet(SBF_LOADER_FAST& loader, Tables tables, std::string primaryPath,
                 datamng::IAllocatorMap* allocatorMap)
    : _tables(std::move(tables)),
      _importing(loader, _tables),
      _primaryPath(std::move(primaryPath)),
      _allocatorMap(allocatorMap) {
    _queueForImport(_tables.files.front());
    _requestReferencesOf(_tables.entries[_tables.primaryEntry]);
    _requestEntriesOf(_tables.files.front());
}

bool FileSet::request(Request kind, uint8_t fileId) {
    // Checked before anything is cancelled, so a refused request leaves the earlier ones in force.
    // Cancelled requests keep their place in the count until _processRequest() drops them.
    if (_requests.size() == maxRequests) {
        return false;
    }
    for (QueuedRequest& earlier : _requests) {
        if (earlier.fileId == fileId) {
            earlier.kind = Request::Cancelled;
        }
    }
    _requests.push_back({kind, fileId});
    return true;
}

SBF_RC FileSet::step(uint64_t deadline) {
    SBF_RC files = _CheckFileQueue(deadline);
    if (files == SBF_RC_SUCCESS) {
        files = _advanceTransitions();
    }
    if (files == SBF_RC_SUCCESS) {
        files = _processRequest();
    }
    if (isFailure(files)) {
        return files;
    }
    bool const areFilesBusy = isUnderWay(files) || _hasTransitions();
    SBF_RC const parsed = _parse(deadline);
    _isStalled = parsed == SBF_RC_PENDING && !areFilesBusy;
    // Waiting is accepted only if a new request could end it, that is, if a requested entry has a
    // wait-only reference to an idle one. Otherwise the loader fails. The queue isn't empty here,
    // because _parse() answers Pending only for a queue with files in it.
    if (isStalled() && !_importing.awaitsOtherRequests()) {
        FILE_INFO const& file = *_parseQueue.front();
        OVS_LOG_ERROR(logChannel) << (file.name.empty() ? _primaryPath : file.name).c_str()
                                  << " waits for entries that are not going to be loaded";
        return SBF_RC_FAIL;
    }
    if (parsed == SBF_RC_SUCCESS) {
        return areFilesBusy ? SBF_RC_PENDING : SBF_RC_SUCCESS;
    }
    return isFailure(parsed) ? parsed : SBF_RC_IN_PROGRESS;
}

void FileSet::_requestEntry(uint16_t index) {
    // A chain of references may be too long to recurse along.
    std::vector<uint16_t> wanted = {index};
    while (!wanted.empty()) {
        ImportEntry& entry = _tables.entries[wanted.back()];
        wanted.pop_back();
        if (entry.state != ImportEntry::Idle) {
            continue;
        }
        // Marked before its references are followed, so a cycle such as A to B to A ends when A
        // comes up again.
        entry.state = ImportEntry::Requested;
        FILE_INFO& file = _tables.files[entry.fileId];
        // A loaded file goes back through import for the new entry. One already being read or
        // imported needs no change, since importNext() looks for requested entries each time.
        if (file.state == FILE_INFO::Loaded) {
            _queueForImport(file);
        } else if (file.state == FILE_INFO::NotLoaded) {
            file.state = FILE_INFO::LoadRequested;
        }
        for (auto reference = entry.references.rbegin(); reference != entry.references.rend(); ++reference) {
            if (!reference->isWaitOnly) {
                wanted.push_back(reference->entry);
            }
        }
    }
}

void FileSet::_requestReferencesOf(ImportEntry const& entry) {
    for (ImportEntry::Reference const& reference : entry.references) {
        if (!reference.isWaitOnly) {
            _requestEntry(reference.entry);
        }
    }
}

void FileSet::_requestEntriesOf(FILE_INFO const& file) {
    for (uint16_t const index : file.entries) {
        if (_tables.entries[index].loadsWithFile) {
            _requestEntry(index);
        }
    }
}

void FileSet::_queueForImport(FILE_INFO& file) {
    file.state = FILE_INFO::Importing;
    _parseQueue.push_back(&file);
}

SBF_RC FileSet::_CheckFileQueue(uint64_t deadline) {
    auto const file = std::ranges::find(_tables.files, FILE_INFO::Reading, &FILE_INFO::state);
    if (file == _tables.files.end()) {
        return SBF_RC_SUCCESS;
    }
    file->image->advance(deadline);
    if (isUnderWay(file->image->status())) {
        return SBF_RC_IN_PROGRESS;
    }
    if (isFailure(file->image->status()) || !_tables.contentsFit(*file)) {
        OVS_LOG_ERROR(logChannel) << "_CheckFileQueue(): File " << file->name.c_str() << ": loading error";
        return SBF_RC_FAIL;
    }
    // _StartFileLoading() has already put the file in _parseQueue, so the new state is enough for
    // _parse() to take it up.
    file->state = FILE_INFO::Importing;
    return SBF_RC_SUCCESS;
}

SBF_RC FileSet::_advanceTransitions() {
    std::vector<FILE_INFO>& files = _tables.files;
    // Unloads go before loads, and the wanted file listed last is loaded first: of files 2 and 5,
    // 5 is read before 2. A requested unload takes three calls: one notifies the importers, one
    // only moves the state on, and one releases the file.
    auto const leaving = std::ranges::find_if(files, isLeaving);
    if (leaving == files.end()) {
        auto const wanted =
            std::ranges::find(files.rbegin(), files.rend(), FILE_INFO::LoadRequested, &FILE_INFO::state);
        return wanted != files.rend() ? _StartFileLoading(*wanted) : SBF_RC_SUCCESS;
    }
    if (leaving->state == FILE_INFO::UnloadRequested) {
        _importing.notify(*leaving, &HDL_IMPORT::OnFileUnloading);
        leaving->state = FILE_INFO::UnloadAnnounced;
        return SBF_RC_IN_PROGRESS;
    }
    if (leaving->state == FILE_INFO::UnloadAnnounced) {
        leaving->state = FILE_INFO::Unloading;
        return SBF_RC_IN_PROGRESS;
    }
    _release(*leaving);
    return SBF_RC_SUCCESS;
}

bool FileSet::_hasTransitions() const {
    return std::ranges::any_of(_tables.files, [](FILE_INFO const& file) {
        return isLeaving(file) || file.state == FILE_INFO::LoadRequested;
    });
}

SBF_RC FileSet::_StartFileLoading(FILE_INFO& file) {
    file.image = std::make_unique<FileImage>(pathOf(_primaryPath, file.name), _allocatorMap);
    if (isFailure(file.image->status())) {
        return SBF_RC_FAIL;
    }
    // Takes back the counts that _release() gave up. The exchange empties the list, so they are
    // added once for each release.
    for (uint8_t const id : std::exchange(file.releasedDependencies, {})) {
        ++_tables.files[id].dependentCount;
    }
    file.state = FILE_INFO::Reading;
    _parseQueue.push_back(&file);
    _requestEntriesOf(file);
    return SBF_RC_IN_PROGRESS;
}

void FileSet::_release(FILE_INFO& file) {
    // Importers are called with the file's bytes, so they must finish before the image goes.
    _importing.unload(file);
    file.image.reset();
    file.state = FILE_INFO::NotLoaded;
    for (uint8_t const id : file.dependencies) {
        FILE_INFO& dependency = _tables.files[id];
        // A count of zero has nothing to give up, and the dependency isn't recorded, so a reload
        // won't raise it. A dependency with a count of 2 stays through the first release and is
        // let go at the second.
        if (dependency.dependentCount == 0) {
            continue;
        }
        file.releasedDependencies.push_back(id);
        if (--dependency.dependentCount == 0) {
            _releaseDependency(dependency);
        }
    }
}

void FileSet::_cancelLoad(FILE_INFO& file) {
    _importing.unload(file);
    file.state = FILE_INFO::NotLoaded;
}

void FileSet::_releaseDependency(FILE_INFO& dependency) {
    if (dependency.state == FILE_INFO::LoadRequested) {
        _cancelLoad(dependency);
    } else if (dependency.state == FILE_INFO::Importing || dependency.state == FILE_INFO::Loaded) {
        std::erase(_parseQueue, &dependency);
        dependency.state = FILE_INFO::UnloadRequested;
    }
}

SBF_RC FileSet::_processRequest() {
    if (_requests.empty()) {
        return SBF_RC_SUCCESS;
    }
    auto const [kind, fileId] = _requests.front();
    _requests.erase(_requests.begin());
    if (kind == Request::Load) {
        _wantLoaded(_tables.files[fileId]);
    } else if (kind == Request::Unload) {
        _wantUnloaded(_tables.files[fileId]);
    }
    return SBF_RC_IN_PROGRESS;
}

void FileSet::_wantLoaded(FILE_INFO& file) {
    if (file.state == FILE_INFO::NotLoaded) {
        file.state = FILE_INFO::LoadRequested;
        // Whatever waited for its entries when it was unloaded needs them again.
        for (ImportEntry const& entry : _tables.entries) {
            if (entry.state == ImportEntry::Requested) {
                _requestReferencesOf(entry);
            }
        }
    } else if (file.state == FILE_INFO::UnloadRequested && !_importing.hasRequests(file)) {
        // The importers haven't been told of the unload yet, so the file can just stay.
        file.state = FILE_INFO::Loaded;
    } else if (isLeaving(file)) {
        // Goes through import again, which also sends OnFileLoaded once more, even if no entry is
        // left to import.
        _queueForImport(file);
    }
}

void FileSet::_wantUnloaded(FILE_INFO& file) {
    if (file.state == FILE_INFO::LoadRequested) {
        _cancelLoad(file);
    } else if (file.state == FILE_INFO::Importing) {
        std::erase(_parseQueue, &file);
        // Skips UnloadRequested, so an import cut short gets no OnFileUnloading before its entries
        // are unloaded.
        file.state = FILE_INFO::UnloadAnnounced;
    } else if (file.state == FILE_INFO::Loaded) {
        file.state = FILE_INFO::UnloadRequested;
    }
}

SBF_RC FileSet::_parse(uint64_t deadline) {
    if (_parseQueue.empty()) {
        return SBF_RC_SUCCESS;
    }
    // An import may be what an earlier file was waiting for, so passes repeat while they get somewhere.
    for (bool hasImported = true; std::exchange(hasImported, false);) {
        // If A waits for an entry of B, the first pass goes past A and imports that entry, and a
        // second pass can then import from A.
        for (FILE_INFO* file : _parseQueue) {
            SBF_RC const result = file->state == FILE_INFO::Importing
                                      ? _importFrom(*file, deadline, hasImported)
                                      : SBF_RC_PENDING;
            if (result != SBF_RC_PENDING) {
                return result;
            }
        }
    }
    return SBF_RC_PENDING;
}

SBF_RC FileSet::_importFrom(FILE_INFO& file, uint64_t deadline, bool& hasImported) {
    SBF_RC result = SBF_RC_IN_PROGRESS;
    while ((result = _importing.importNext(file)) == SBF_RC_IN_PROGRESS) {
        hasImported = true;
        if (timer::getMilliseconds() >= deadline) {
            return SBF_RC_IN_PROGRESS;
        }
    }
    if (result != SBF_RC_SUCCESS) {
        return result;
    }
    file.state = FILE_INFO::Loaded;
    // Changes the vector that _parse() is looping over. The result below isn't Pending, which
    // makes _parse() return at once instead of moving on.
    std::erase(_parseQueue, &file);
    _importing.notify(file, &HDL_IMPORT::OnFileLoaded);
    return SBF_RC_IN_PROGRESS;
}

} // namespace sbf2

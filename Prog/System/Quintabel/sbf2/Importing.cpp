/*
 * Drives the importers for the entries of a file: importNext() loads one ready entry per call, and
 * unload() reverses that. Entry states carry the progress from Requested to Imported and back to
 * Idle, and references decide when an entry is ready. The importer is looked up by type name for
 * each call rather than kept, so one that has gone is noticed.
 */
#include "sbf2/Importing.h"

#include "ovs/Log.h"

namespace sbf2 {

Importing::Importing(SBF_LOADER_FAST& loader, Tables& tables)
    : _loader(loader), _tables(tables), _reader(fs::FILE_BIN_READER::OpenMem(nullptr, 0, true)) {}

// Success means that no entry of the file is requested, Pending that the requested ones all wait,
// and In progress that one was imported. A waiting entry doesn't hold up a later one: with the
// first waiting and the second ready, the second is imported.
SBF_RC Importing::importNext(FILE_INFO const& file) {
    SBF_RC result = SBF_RC_SUCCESS;
    for (uint16_t const index : file.entries) {
        ImportEntry& entry = _tables.entries[index];
        if (entry.state != ImportEntry::Requested) {
            continue;
        }
        result = _checkReferences(entry);
        if (result != SBF_RC_PENDING) {
            return result == SBF_RC_SUCCESS && _import(entry) ? SBF_RC_IN_PROGRESS : SBF_RC_FAIL;
        }
    }
    return result;
}

bool Importing::hasRequests(FILE_INFO const& file) const {
    return std::ranges::any_of(file.entries, [this](uint16_t index) {
        return _tables.entries[index].state == ImportEntry::Requested;
    });
}

bool Importing::awaitsOtherRequests() const {
    // Requests don't follow wait-only references, so an idle entry behind one stays idle until
    // something else asks for it.
    auto const isElsewhere = [this](ImportEntry::Reference const& reference) {
        return reference.isWaitOnly && _tables.entries[reference.entry].state == ImportEntry::Idle;
    };
    return std::ranges::any_of(_tables.entries, [&](ImportEntry const& entry) {
        return entry.state == ImportEntry::Requested && std::ranges::any_of(entry.references, isElsewhere);
    });
}

void Importing::notify(FILE_INFO const& file, void (HDL_IMPORT::*notice)(ImportContent const&)) {
    for (uint16_t const index : file.entries) {
        _notify(_tables.entries[index], notice);
    }
}

void Importing::unload(FILE_INFO const& file) {
    // Last to first, the reverse of the order in which importNext() tries them.
    std::for_each(file.entries.rbegin(), file.entries.rend(),
                  [this](uint16_t index) { _unload(_tables.entries[index]); });
}

void Importing::unloadAll() {
    std::for_each(_tables.entries.rbegin(), _tables.entries.rend(),
                  [this](ImportEntry& entry) { _unload(entry); });
}

std::span<std::byte> Importing::dataOf(ImportEntry const& entry) const {
    return _tables.files[entry.fileId].image->bytes().subspan(entry.dataOffset, entry.dataSize);
}

SBF_RC Importing::_checkReferences(ImportEntry const& entry) const {
    SBF_RC result = SBF_RC_SUCCESS;
    for (ImportEntry::Reference const& reference : entry.references) {
        switch (_tables.entries[reference.entry].state) {
        case ImportEntry::Imported:
            break;
        case ImportEntry::Idle:
        case ImportEntry::Requested:
            // Goes on looking, because a failed reference further on must outrank the wait.
            result = SBF_RC_PENDING;
            break;
        case ImportEntry::Failed:
            return SBF_RC_FAIL;
        default:
            OVS_LOG_ERROR(logChannel)
                << "Importer [" << entry.typeName.c_str() << "] failed because refs loading skipped";
            return SBF_RC_FAIL;
        }
    }
    return result;
}

bool Importing::_import(ImportEntry& entry) {
    HDL_IMPORT* const importer = HDL_IMPORT_CLASS::Find(entry.typeName.c_str());
    if (!importer) {
        OVS_LOG_ERROR(logChannel) << "Importer [" << entry.typeName.c_str() << "] not found";
        return false;
    }
    // On failure the entry stays Requested, which keeps _unload() from calling OnUnloadContent for
    // it.
    if (!_reader || !importer->OnLoadContent(_contentOf(entry))) {
        OVS_LOG_ERROR(logChannel) << "OnLoadContent() failed on importer " << entry.typeName.c_str();
        return false;
    }
    entry.state = ImportEntry::Imported;
    return true;
}

void Importing::_unload(ImportEntry& entry) {
    // Sent before the state is reset, since _notify() passes over entries that aren't Imported.
    _notify(entry, &HDL_IMPORT::OnUnloadContent);
    if (entry.state <= ImportEntry::Imported) {
        entry.state = ImportEntry::Idle;
        entry.object = nullptr;
    }
}

void Importing::_notify(ImportEntry const& entry, void (HDL_IMPORT::*notice)(ImportContent const&)) {
    if (entry.state != ImportEntry::Imported) {
        return;
    }
    if (HDL_IMPORT* const importer = HDL_IMPORT_CLASS::Find(entry.typeName.c_str())) {
        (importer->*notice)(_contentOf(entry));
    }
}

ImportContent Importing::_contentOf(ImportEntry const& entry) {
    std::span<std::byte> const data = dataOf(entry);
    // One reader serves the calls in turn, so a reader kept from an earlier call would be moved to
    // this entry's data.
    _reader->InitRead(data.data(), data.size());
    return {_loader, entry.version, data, *_reader, _tables.handleOf(entry)};
}

} // namespace sbf2

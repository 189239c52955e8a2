#include "datamng/AsyncFileLoader.h"

#include "datamng/FileTable.h"
#include "datamng/SectionData.h"
#include "fs/async/File.h"
#include "ovs/Log.h"
#include "trace/Tracer.h"

#include <ranges>
#include <thread>

namespace datamng {
namespace {

constexpr char const* logChannel = "AsyncFileLoader";

} // namespace

AsyncFileLoader::AsyncFileLoader(char const* name, bool runPostLoaders, bool loadDependencies,
                                 IAllocatorMap* allocatorMap)
    : _name(name ? name : ""),
      _runsPostLoaders(runPostLoaders),
      _loadsDependencies(loadDependencies),
      _allocatorMap(allocatorMap ? allocatorMap : DefaultAllocatorMap::instance()) {}

AsyncFileLoader::~AsyncFileLoader() {
    _stop();
}

void AsyncFileLoader::start() {
    if (_state != State::Idle) {
        return;
    }
    _state = State::ReadingSections;
    if (_open() && _redirectToOnlySection()) {
        _slots.reserve(_header.sections().size());
        _readSections();
    } else {
        _fail();
    }
}

void AsyncFileLoader::update() {
    if (std::exchange(_isUpdating, true)) {
        return;
    }
    if (_state == State::ReadingSections) {
        _readSections();
    } else if (_state == State::LoadingDependencies) {
        _loadDependencies();
    } else if (_state == State::PostLoading) {
        _runPostLoaders();
    }
    _isUpdating = false;
}

bool AsyncFileLoader::loadSync() {
    start();
    while (!isFinished()) {
        State const before = _state;
        update();
        if (_state == before) {
            std::this_thread::yield();
        }
    }
    return _state == State::Done;
}

void AsyncFileLoader::finishForOthers() {
    AsyncFileLoader& outermost = _outermost();
    if (!outermost._isUpdating) {
        outermost.loadSync();
    }
}

SectionData const* AsyncFileLoader::getOwnSection() const {
    return _ownName.isNull() ? nullptr : _ownName.getRecord()->section();
}

bool AsyncFileLoader::_open() {
    FileTable const* const table = FileTable::instance();
    if (table && table->makeFullPath(_name.c_str(), _fullPath, sizeof(_fullPath))) {
        _file = fs::async::FileHandle(_fullPath);
    }
    if (!_file) {
        OVS_LOG_ERROR(logChannel) << "failed to find and open file: "
                                  << (*_fullPath ? _fullPath : _name.c_str());
        return false;
    }
    if (_file->getSize() == 0) {
        OVS_LOG_ERROR(logChannel) << "failed to get size for file: " << _fullPath;
        return false;
    }
    if (!_header.read(*_file.get())) {
        OVS_LOG_ERROR(logChannel) << "Failed to read datamng file header";
        return false;
    }
    return _ownName.assignFile(_fullPath);
}

bool AsyncFileLoader::_redirectToOnlySection() {
    auto const sections = _header.sections();
    if (sections.size() != 1 || std::string_view(sections[0].name) == _fullPath) {
        return true;
    }
    return FileTable::instance()->replace(_fullPath, sections[0].name, false);
}

void AsyncFileLoader::_readSections() {
    using RequestState = fs::async::Request::State;
    while (_slots.size() < _header.sections().size()) {
        SectionEntry const& entry = _header.sections()[_slots.size()];
        bool const needsRead = !_request && !FileTable::instance()->isLoaded(entry.name);
        if (needsRead && !_startRead(entry)) {
            return _fail();
        }
        if (_request) {
            // Some drivers complete their requests only when they are pumped.
            _request->getDriver()->pump();
            RequestState const readState = _request->getState();
            if (readState == RequestState::Failed) {
                OVS_LOG_ERROR(logChannel) << "failed to read file: " << _fullPath;
                return _fail();
            }
            if (readState != RequestState::Done) {
                return;
            }
            fs::async::File::removeRequest(std::exchange(_request, nullptr));
        }
        if (!_finishSection(entry)) {
            OVS_LOG_ERROR(logChannel)
                << "failed to register section " << entry.name << " of file: " << _fullPath;
            return _fail();
        }
    }
    _file.close();
    bool const hasReadAny = std::ranges::any_of(_slots, &Slot::hasOwnData);
    _state = _loadsDependencies && hasReadAny ? State::LoadingDependencies : State::PostLoading;
}

bool AsyncFileLoader::_startRead(SectionEntry const& entry) {
    tq::trace::NamedScope const profile(_fullPath);
    _incoming = std::make_unique<SectionData>(entry, _allocatorMap->getPool(entry.allocatorId));
    if (!_incoming->bytes().empty()) {
        _request = _file->readAsync(entry.fileOffset, entry.size, _incoming->bytes().data(), nullptr);
    }
    if (!_request) {
        OVS_LOG_ERROR(logChannel) << "failed to create request for file: " << _fullPath;
        return false;
    }
    _request->start();
    return true;
}

bool AsyncFileLoader::_finishSection(SectionEntry const& entry) {
    std::unique_ptr<SectionData> section = std::move(_incoming);
    Slot& slot = _slots.emplace_back();
    if (!slot.file.assignFile(entry.name)) {
        return false;
    }
    // Another loader may have provided the section while it was being read.
    if (slot.file.isLoaded()) {
        return true;
    }
    if (!section->resolveReferences(entry)) {
        return false;
    }
    section->setPendingLoader(this);
    slot.file.getRecord()->setSection(std::move(section));
    slot.hasOwnData = true;
    return true;
}

void AsyncFileLoader::_loadDependencies() {
    for (; _dependencySlot < _slots.size(); ++_dependencySlot, _dependencyIndex = 0) {
        SectionData const* const section = _ownData(_slots[_dependencySlot]);
        for (; section && _dependencyIndex < section->references().size(); ++_dependencyIndex) {
            if (!_stepDependency(section->references()[_dependencyIndex].file)) {
                return;
            }
        }
    }
    _state = State::PostLoading;
}

/// Whether there is nothing to wait for. A file that an unrelated loader has read but not finished is waited
/// for by stepping that loader, whose owner may well be the caller of `loadSync`. If that loader is running
/// further up the stack, the files refer to each other, and one of them has to be finished first.
bool AsyncFileLoader::_isReady(ExtPointerData const& file) {
    SectionData const* const section = file.getRecord()->section();
    AsyncFileLoader* const provider =
        section && section->pendingLoader() ? &section->pendingLoader()->_outermost() : nullptr;
    if (!provider || provider->_isUpdating) {
        return true;
    }
    provider->update();
    return false;
}

/// True once the loader can go on to the next reference.
bool AsyncFileLoader::_stepDependency(ExtPointerData const& file) {
    if (!_child) {
        if (file.isLoaded()) {
            return _isReady(file);
        }
        _child = std::make_unique<AsyncFileLoader>(file.getFileName(), true, true, _allocatorMap);
        _child->_parent = this;
        _child->start();
    }
    _child->update();
    if (_child->_state == State::Failed) {
        _fail();
    } else if (_child->_state == State::Done) {
        _child.reset();
        return true;
    }
    return false;
}

void AsyncFileLoader::_runPostLoaders() {
    for (Slot const& slot : _slots) {
        if (!slot.hasOwnData && !slot.file.isLoaded()) {
            OVS_LOG_ERROR(logChannel)
                << "lost shared section " << slot.file.getFileName() << " of file: " << _fullPath;
            return _fail();
        }
        if (!slot.hasOwnData && !_isReady(slot.file)) {
            return;
        }
    }
    for (Slot const& slot : std::views::reverse(_slots)) {
        SectionData* const section = _ownData(slot);
        if (section && _runsPostLoaders && !section->postLoaderOnAfterLoad()) {
            OVS_LOG_ERROR(logChannel)
                << "failed to build section " << slot.file.getFileName() << " of file: " << _fullPath;
            return _fail();
        }
        if (section) {
            section->setPendingLoader(nullptr);
        }
    }
    _state = State::Done;
}

SectionData* AsyncFileLoader::_ownData(Slot const& slot) {
    return slot.hasOwnData ? slot.file.getRecord()->ownSection() : nullptr;
}

AsyncFileLoader& AsyncFileLoader::_outermost() {
    return _parent ? _parent->_outermost() : *this;
}

void AsyncFileLoader::_fail() {
    _state = State::Failed;
    _stop();
}

void AsyncFileLoader::_stop() {
    fs::async::File::removeRequest(std::exchange(_request, nullptr));
    _incoming.reset();
    _file.close();
    _child.reset();
    // Whoever else refers to an unfinished section must not be handed its raw bytes.
    for (Slot const& slot : _slots) {
        SectionData const* const section = _ownData(slot);
        if (section && section->pendingLoader() == this) {
            slot.file.getRecord()->setSection(nullptr);
        }
    }
}

} // namespace datamng

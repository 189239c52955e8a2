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
        _slots.reserve(sections().size());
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
    if (!readHeader(*_file.get())) {
        OVS_LOG_ERROR(logChannel) << "Failed to read datamng file header";
        return false;
    }
    return _ownName.assignFile(_fullPath);
}

bool AsyncFileLoader::_redirectToOnlySection() {
    if (sections().size() != 1 || std::string_view(sections()[0].name) == _fullPath) {
        return true;
    }
    return FileTable::instance()->replace(_fullPath, sections()[0].name, false);
}

void AsyncFileLoader::_readSections() {
    using ReadState = fs::async::BackgroundRead::State;
    while (_slots.size() < sections().size()) {
        SectionEntry const& entry = sections()[_slots.size()];
        bool const needsRead = !_incoming && !FileTable::instance()->isLoaded(entry.name);
        if (needsRead && !_startRead(entry)) {
            return _fail();
        }
        ReadState const readState = _read.poll();
        if (readState == ReadState::InFlight) {
            return;
        }
        if (readState == ReadState::Failed) {
            OVS_LOG_ERROR(logChannel) << "failed to read file: " << _fullPath;
            return _fail();
        }
        _read.reset();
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
    std::span<std::byte> const bytes = _incoming->bytes();
    if (bytes.empty() || !_read.start(*_file.get(), entry.fileOffset, entry.size, bytes.data())) {
        OVS_LOG_ERROR(logChannel) << "failed to create request for file: " << _fullPath;
        return false;
    }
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
    using Status = AsyncAutoPtrLoader::Status;
    for (; _dependencySlot < _slots.size(); ++_dependencySlot) {
        if (SectionData const* const section = _ownData(_slots[_dependencySlot])) {
            if (!_dependencies) {
                _dependencies.emplace(*this);
            }
            Status const status = _dependencies->step(*section);
            if (status == Status::Failed) {
                return _fail();
            }
            if (status == Status::Working) {
                return;
            }
        }
        _dependencies.reset();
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
    _read.reset();
    _incoming.reset();
    _file.close();
    _dependencies.reset();
    // Whoever else refers to an unfinished section must not be handed its raw bytes.
    for (Slot const& slot : _slots) {
        SectionData const* const section = _ownData(slot);
        if (section && section->pendingLoader() == this) {
            slot.file.getRecord()->setSection(nullptr);
        }
    }
}

} // namespace datamng

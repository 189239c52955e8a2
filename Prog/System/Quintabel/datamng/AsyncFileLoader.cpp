/*
 * Brings a file's sections into the file table as a state machine, which update() moves on by one
 * state at the most. Sections are read into _groups, a stack with the loader's own file at the
 * front; a reference to a file that is neither loaded nor in the stack opens that file and pushes
 * a group. A reference back into the stack merges the groups from there up. A top group with no
 * references left to follow is published and popped, until the front one remains for the last
 * state.
 */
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

/// Where a name's data comes from: the file that it redirects to. But the redirect of a loaded name may lead
/// to a section that has no file of its own.
char const* fileOf(FileRecord const& record) {
    return (record.section() ? record : record.target()).name();
}

} // namespace

AsyncFileLoader::AsyncFileLoader(char const* name, bool runPostLoaders, bool loadDependencies,
                                 IAllocatorMap* allocatorMap)
    : _runsPostLoaders(runPostLoaders),
      _loadsDependencies(loadDependencies),
      _allocatorMap(allocatorMap ? allocatorMap : DefaultAllocatorMap::instance()) {
    _name.assignFile(name);
}

AsyncFileLoader::~AsyncFileLoader() = default;

void AsyncFileLoader::start() {
    if (_state == State::Idle) {
        _state = State::ReadingSections;
        if (_open(_name)) {
            update();
        }
    }
}

void AsyncFileLoader::update() {
    if (_state == State::ReadingSections) {
        if (_readSections()) {
            // A section found elsewhere has no data. If that goes for all of them, there are no
            // references to follow and the dependency state is skipped.
            bool const hasReadAny = std::ranges::any_of(
                _groups.front().sections, [](Section const& section) { return section.data != nullptr; });
            _state = _loadsDependencies && hasReadAny ? State::LoadingDependencies : State::PostLoading;
        }
    } else if (_state == State::LoadingDependencies) {
        _loadDependencies();
    } else if (_state == State::PostLoading) {
        // On failure _publish() has already set the state to Failed.
        if (_publish(_groups.front())) {
            _state = State::Done;
        }
    }
}

bool AsyncFileLoader::loadSync() {
    start();
    while (!isFinished()) {
        State const before = _state;
        update();
        if (_state == before) {
            // An unchanged state may mean that a read is still in flight, so other threads get a
            // chance to run.
            std::this_thread::yield();
        }
    }
    return _state == State::Done;
}

SectionData const* AsyncFileLoader::getOwnSection() const {
    return _name.isNull() ? nullptr : _name.getRecord()->section();
}

bool AsyncFileLoader::_open(ExtPointerData const& name) {
    char const* const fileName = name.isNull() ? "" : fileOf(*name.getRecord());
    if (!name.isNull() && FileTable::instance()->makeFullPath(fileName, _fullPath, sizeof(_fullPath))) {
        _file = fs::async::FileHandle(_fullPath);
    }
    if (!_file) {
        OVS_LOG_ERROR(logChannel) << "failed to find and open file: " << (*_fullPath ? _fullPath : fileName);
        return _fail();
    }
    if (_file->getSize() == 0) {
        OVS_LOG_ERROR(logChannel) << "failed to get size for file: " << _fullPath;
        return _fail();
    }
    if (!readHeader(*_file.get())) {
        OVS_LOG_ERROR(logChannel) << "Failed to read datamng file header";
        return _fail();
    }
    _nextSection = 0;
    // Pushed only after the header has proved readable. _addSection() adds to the group at the
    // back.
    _groups.emplace_back();
    return true;
}

bool AsyncFileLoader::_readSections() {
    using ReadState = fs::async::BackgroundRead::State;
    for (; _nextSection < sections().size(); ++_nextSection) {
        SectionEntry const& entry = sections()[_nextSection];
        // While a read is in flight, its section stays in _incoming and _nextSection stays put, so
        // the next call polls that read instead of starting it again.
        if (!_incoming && !_isAtHand(entry) && !_startRead(entry)) {
            return _fail();
        }
        ReadState const readState = _read.poll();
        if (readState == ReadState::InFlight) {
            return false;
        }
        if (readState == ReadState::Failed) {
            OVS_LOG_ERROR(logChannel) << "failed to read file: " << _fullPath;
            return _fail();
        }
        _read.reset();
        if (!_addSection(entry)) {
            OVS_LOG_ERROR(logChannel)
                << "failed to register section " << entry.name << " of file: " << _fullPath;
            return _fail();
        }
    }
    _file.close();
    return true;
}

bool AsyncFileLoader::_isAtHand(SectionEntry const& entry) {
    FileRecord const* const record = FileTable::instance()->find(entry.name);
    // The join does more than look: it may merge the group being filled into an older one. That
    // one is then at the back, so _addSection() goes on filling the right group.
    return record && (record->section() || _joinGroupOf(*record));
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

bool AsyncFileLoader::_addSection(SectionEntry const& entry) {
    // A section that was at hand gets an entry too, without data, so that _publish() can still
    // link the file's name to it.
    Section& section = _groups.back().sections.emplace_back();
    section.data = std::move(_incoming);
    // With two or more sections the alias stays null, as the file's name could not stand for just
    // one of them.
    bool const isOnlySection = sections().size() == 1;
    return section.name.assignFile(entry.name) &&
           section.alias.assignFile(isOnlySection ? _fullPath : nullptr) &&
           (!section.data || section.data->resolveReferences(entry));
}

// One call does a limited piece of work: it goes on with the file that is open, then either opens
// the next file that is needed or builds one finished group.
void AsyncFileLoader::_loadDependencies() {
    if (_file && !_readSections()) {
        return;
    }
    while (ExtPointerData const* const file = _nextReference()) {
        // After a join the loop simply goes on, and _nextReference() continues in the merged
        // group.
        if (!file->isLoaded() && !_joinGroupOf(file->getRecord()->target())) {
            if (_open(*file)) {
                // The result can be ignored: a failure has set the state, and the next call takes
                // up a read in flight.
                _readSections();
            }
            return;
        }
    }
    // Groups are published from the top down, so that what a group refers to is in the file table
    // before its own objects are built.
    if (_groups.size() == 1) {
        _state = State::PostLoading;
    } else if (_publish(_groups.back())) {
        // Popped only on success, since _fail() has emptied the stack otherwise.
        _groups.pop_back();
    }
}

ExtPointerData const* AsyncFileLoader::_nextReference() {
    Group& group = _groups.back();
    for (; group.current < group.sections.size(); ++group.current) {
        Section& section = group.sections[group.current];
        if (section.data && section.followedReferences < section.data->references().size()) {
            // Counted before the reference is handled, so it is handed out once even if following
            // it merges groups. The count moves along with its section.
            return &section.data->references()[section.followedReferences++].file;
        }
    }
    return nullptr;
}

bool AsyncFileLoader::_joinGroupOf(FileRecord const& file) {
    auto const holdsFile = [&](Group const& group) {
        return std::ranges::any_of(group.sections, [&](Section const& section) {
            // The alias is compared as well, because a reference may name the file instead of its
            // only section.
            return section.name.getRecord() == &file || section.alias.getRecord() == &file;
        });
    };
    auto const found = std::ranges::find_if(_groups, holdsFile);
    if (found == _groups.end()) {
        return false;
    }
    // In a stack of A, B and C, where C refers to B, the sections of C move to the end of B's
    // group and the stack becomes A, B. If the file is in the top group, nothing moves.
    for (Group& above : std::ranges::subrange(found + 1, _groups.end())) {
        std::ranges::move(above.sections, std::back_inserter(found->sections));
    }
    _groups.erase(found + 1, _groups.end());
    return true;
}

// Puts the data of the whole group into the table before it builds any of it, since the sections
// may refer to each other.
bool AsyncFileLoader::_publish(Group& group) {
    std::vector<FileRecord*> added;
    for (Section& section : group.sections) {
        std::unique_ptr<SectionData> data = std::move(section.data);
        FileRecord& record = *section.name.getRecord();
        // Another loader may have been faster.
        if (data && !record.ownSection()) {
            record.setSection(std::move(data));
            // Only records filled here are noted. A failure thus takes back this group's data, but
            // not what another loader has provided.
            added.push_back(&record);
        }
    }
    auto const build = [&](FileRecord const* record) {
        return !_runsPostLoaders || record->ownSection()->postLoaderOnAfterLoad();
    };
    // A file that has been loaded before may have been redirected since.
    auto const linkAlias = [](Section const& section) {
        return section.alias.isNull() || section.alias.isLoaded() ||
               FileTable::instance()->replace(section.alias.getFileName(), section.name.getFileName(), false);
    };
    // Merged groups were appended behind those that needed them, so going backwards builds needed
    // sections first, as far as a cycle allows.
    if (std::ranges::all_of(std::views::reverse(added), build) &&
        std::ranges::all_of(group.sections, linkAlias)) {
        return true;
    }
    OVS_LOG_ERROR(logChannel) << "failed to build file: " << group.sections.front().name.getFileName();
    for (FileRecord* const record : added) {
        record->setSection(nullptr);
    }
    return _fail();
}

bool AsyncFileLoader::_fail() {
    // The read ends before its buffer and its file go away. Clearing the groups invalidates any
    // Group or Section that a caller still refers to, so callers must return at once; the constant
    // false lets them do so in one statement.
    _state = State::Failed;
    _read.reset();
    _incoming.reset();
    _file.close();
    _groups.clear();
    return false;
}

} // namespace datamng

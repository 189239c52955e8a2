#pragma once

#include "datamng/AllocatorMap.h"
#include "datamng/BaseLoader.h"
#include "datamng/ExtPtr.h"
#include "fs/async/BackgroundRead.h"
#include "fs/async/FileHandle.h"

#include <memory>

namespace datamng {

class SectionData;

/// Loads one data-manager file in steps, with all the files that it refers to. The file table hears of a
/// section only when its objects are about to be built and all that they refer to is there. So loaders know
/// nothing of each other: two that need the same file both read it, and the first to finish provides it.
///
/// The loader keeps the data loaded only while it lives, so hold an `ExtPtr` to the name. Only the reads
/// themselves run on the file driver's thread; everything else happens in the owner's calls.
class AsyncFileLoader final : public BaseLoader {
public:
    enum class State : uint32_t { Idle, ReadingSections, LoadingDependencies, PostLoading, Done, Failed };

    /// A null `allocatorMap` stands for the default one.
    explicit AsyncFileLoader(char const* name, bool runPostLoaders = true, bool loadDependencies = true,
                             IAllocatorMap* allocatorMap = nullptr);

    /// May come at any time.
    ~AsyncFileLoader();

    /// Reads the directory, which blocks, and starts the first read. Only an idle loader does anything.
    void start();

    /// Does what can be done without waiting for a read. It builds the objects of one needed file at the
    /// most, so that many of them don't hold up a frame.
    void update();

    /// Starts the loader if need be and steps it to its end. True when that is `Done`.
    bool loadSync();

    State getState() const { return _state; }
    bool isFinished() const { return _state == State::Done || _state == State::Failed; }

    /// The section that bears the file's own name, or its only one; null while that is not loaded.
    SectionData const* getOwnSection() const;

private:
    /// A section on its way into the file table.
    struct Section {
        ExtPointerData name;
        /// Null when the section has been found elsewhere.
        std::unique_ptr<SectionData> data;
        /// The name of the file, if this is its only section, which that name then stands for.
        ExtPointerData alias;
        size_t followedReferences = 0;
    };

    /// What is built together: the sections of one file, or of several that refer to each other.
    struct Group {
        std::vector<Section> sections;
        /// The first section with references that have not been followed.
        size_t current = 0;
    };

    /// Makes the file that a name stands for the one being read.
    bool _open(ExtPointerData const& name);
    /// True once all sections of that file are here.
    bool _readSections();
    bool _isAtHand(SectionEntry const& entry);
    bool _startRead(SectionEntry const& entry);
    bool _addSection(SectionEntry const& entry);

    void _loadDependencies();
    ExtPointerData const* _nextReference();
    /// Whether a group holds the file's section. Then the groups above it are needed by it and need it, so
    /// all of them become one.
    bool _joinGroupOf(FileRecord const& file);

    /// Puts a group into the file table and builds its objects. If that fails, nothing of it stays.
    bool _publish(Group& group);
    bool _fail();

    State _state = State::Idle;
    ExtPointerData _name;
    bool _runsPostLoaders;
    bool _loadsDependencies;
    IAllocatorMap* _allocatorMap;

    /// The file being read, if any; and its section that comes next.
    fs::async::PathBuffer _fullPath = {};
    fs::async::FileHandle _file;
    size_t _nextSection = 0;
    std::unique_ptr<SectionData> _incoming;
    /// After what it reads from and into, so that it ends first.
    fs::async::BackgroundRead _read;

    /// Each is needed by the one before it; the first holds the loader's own file.
    std::vector<Group> _groups;
};

} // namespace datamng

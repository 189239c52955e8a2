#pragma once

#include "datamng/AllocatorMap.h"
#include "datamng/AsyncAutoPtrLoader.h"
#include "datamng/BaseLoader.h"
#include "datamng/ExtPtr.h"
#include "fs/async/BackgroundRead.h"
#include "fs/async/FileHandle.h"

#include <memory>
#include <optional>
#include <string>

namespace datamng {

class SectionData;

/// Loads one data-manager file in steps: it reads each section that is not loaded yet and registers it in the
/// file table, loads the files that those sections refer to, and builds their objects.
///
/// The loader keeps the data loaded only while it lives, so hold an `ExtPtr` to the name. Only the reads
/// themselves run on the file driver's thread; everything else happens in the owner's calls.
class AsyncFileLoader final : public BaseLoader {
public:
    enum class State : uint32_t { Idle, ReadingSections, LoadingDependencies, PostLoading, Done, Failed };

    /// A null `allocatorMap` stands for the default one.
    explicit AsyncFileLoader(char const* name, bool runPostLoaders = true, bool loadDependencies = true,
                             IAllocatorMap* allocatorMap = nullptr);

    /// May come at any time. Sections whose objects are not built yet are dropped, as after a failure.
    ~AsyncFileLoader();

    /// Reads the directory, which blocks, and starts the first read. Only an idle loader does anything.
    void start();

    /// Does what can be done without waiting for a read.
    void update();

    /// Starts the loader if need be and steps it to its end. True when that is `Done`.
    bool loadSync();

    /// For code that needs a section which this loader, somebody else's, has not finished: steps it to its
    /// end, together with the loaders that it works for. That may destroy it. Does nothing from inside their
    /// own steps.
    void finishForOthers();

    State getState() const { return _state; }
    bool isFinished() const { return _state == State::Done || _state == State::Failed; }

    /// The section that bears the file's own name, or its only one; null while that is not loaded.
    SectionData const* getOwnSection() const;

private:
    friend AsyncAutoPtrLoader;

    /// One for each section of the file, once it is in the table.
    struct Slot {
        ExtPointerData file;
        /// False when another file had provided the section already.
        bool hasOwnData;
    };

    bool _open();
    bool _redirectToOnlySection();

    void _readSections();
    bool _startRead(SectionEntry const& entry);
    bool _finishSection(SectionEntry const& entry);

    void _loadDependencies();
    static bool _isReady(ExtPointerData const& file);

    void _runPostLoaders();

    /// The data that this loader read for a slot, unless it is gone.
    static SectionData* _ownData(Slot const& slot);
    AsyncFileLoader& _outermost();
    void _fail();
    void _stop();

    State _state = State::Idle;
    std::string _name;
    fs::async::PathBuffer _fullPath = {};
    bool _runsPostLoaders;
    bool _loadsDependencies;
    IAllocatorMap* _allocatorMap;
    bool _isUpdating = false;

    /// Keeps the redirect of a file whose only section has another name.
    ExtPointerData _ownName;
    fs::async::FileHandle _file;
    std::vector<Slot> _slots;

    /// The one read in flight, and what it reads into.
    fs::async::BackgroundRead _read;
    std::unique_ptr<SectionData> _incoming;

    /// The section whose references are being followed.
    size_t _dependencySlot = 0;
    std::optional<AsyncAutoPtrLoader> _dependencies;
    /// The loader of the file that refers to this one, if that is why it is being loaded.
    AsyncFileLoader* _parent = nullptr;
};

} // namespace datamng

/*
 * Turns movie names into files, keeps the loaded ones in a list of handles, and drives what is
 * shown. A load either blocks or joins a queue whose front request moves on by one step per
 * update; both ways end in the same list. Each update first delivers listener events, then loads,
 * then advances the references, which are kept sorted by level so that drawing can walk them from
 * bottom to top.
 */
#include "swf/FlashManager.h"

#include "datamng/AsyncFileLoader.h"
#include "datamng/LoadFile.h"
#include "fs/FindFile.h"
#include "fs/System.h"
#include "ovs/Log.h"
#include "ovs/Path.h"
#include "str/CString.h"
#include "swf/FlashInstance.h"
#include "swf/LogChannel.h"
#include "swf/PlayerLock.h"
#include "swf/ThreadSafeMovieControllerListener.h"
#include "swf/prick/Pricker.h"
#include "trace/Tracer.h"

#include <cstdio>

namespace swf {
namespace {

using LoaderState = datamng::AsyncFileLoader::State;

/// The file of a movie's name. It is false for a name that is null or empty, or too long, which is logged.
class MoviePath {
public:
    explicit MoviePath(char const* name) {
        // snprintf returns the length it needed without the final zero, so a result equal to the
        // buffer size already means that the path was cut.
        if (name && *name &&
            std::snprintf(_text, ovsMaxPath, FlashManager::defaultPath, name) >= int{ovsMaxPath}) {
            OVS_LOG_ERROR(managerLogChannel) << "movie name is too long: " << name;
            // Without this the cut path would stay behind and could name some other file.
            _text[0] = 0;
        }
    }

    explicit operator bool() const { return _text[0] != 0; }
    char const* c_str() const { return _text; }
    bool names(MovieFile const& file) const { return ovsPathCompare(file.getFileName(), _text) == 0; }

private:
    char _text[ovsMaxPath] = {};
};

} // namespace

FlashManager::FlashManager() {
    ThreadSafeMovieControllerListener::bindRpcGroupToCurrentThread();
}

FlashManager::~FlashManager() {
    OVS_LOG_REPORT(managerLogChannel) << ">>>> ~()";
    _loadRequests.clear();
    OVS_LOG_REPORT(managerLogChannel) << "<<<< ~()";
}

MovieFile FlashManager::loadFlashFile(char const* name) {
    tq::trace::NamedScope const profile("swf::FlashManager::loadFlashFile");
    MoviePath const path(name);
    MovieFile const file = path ? datamng::loadFile<FlashInstanceCreationData>(path.c_str()) : MovieFile();
    // Only a successful load gets an entry, so the list holds no null files.
    if (!file.isNull()) {
        _addLoaded(file);
    }
    return file;
}

void FlashManager::_addLoaded(MovieFile const& file) {
    if (std::ranges::find(_loadedData, file) == _loadedData.end()) {
        _loadedData.push_back(file);
    }
}

void FlashManager::loadFlashByMask(char const* mask) {
    MoviePath const pattern(mask);
    // The mask goes through the same pattern as a name: "menu*" searches for "dswf/menu*.dswf".
    std::unique_ptr<fs::FIND_FILE> const files(pattern ? fs::System::FindFile(pattern.c_str()) : nullptr);
    // The search stands on its first file as soon as it exists, so Next is called only after that
    // one has been used.
    for (bool hasFile = files != nullptr; hasFile; hasFile = files->Next()) {
        char name[ovsMaxPath];
        str::copy(name, files->GetName());
        // loadFlash adds folder and extension itself, so "menu.dswf" has to be cut back to "menu".
        // The edit is made in place, hence the copy.
        ovsPathChangeExtension(name, nullptr);
        loadFlash(name);
    }
}

FlashInstanceCreationData* FlashManager::getDataByName(char const* name) const {
    MoviePath const path(name);
    auto const entry =
        std::ranges::find_if(_loadedData, [&](MovieFile const& file) { return path.names(file); });
    return entry != _loadedData.end() ? entry->get() : nullptr;
}

void FlashManager::unloadFlash(char const* name) {
    MoviePath const path(name);
    std::erase_if(_loadedData, [&](MovieFile const& file) { return path.names(file); });
    // A request left in the queue would bring the movie back in a later update.
    std::erase_if(_loadRequests, [&](LoadRequest const& request) { return path.names(request.file); });
}

void FlashManager::unloadAll() {
    _loadedData.clear();
    _loadRequests.clear();
}

void FlashManager::addLoadRequest(char const* name) {
    MoviePath const path(name);
    MovieFile const file(path ? path.c_str() : nullptr);
    auto const isPending = [&](LoadRequest const& request) {
        return request.file == file && !request.loader->isFinished();
    };
    // A movie that is in memory already needs no loader, only an entry. Otherwise it is queued,
    // once, however often it is asked for while it waits.
    if (file.getChecked()) {
        _addLoaded(file);
    } else if (!file.isNull() && std::ranges::none_of(_loadRequests, isPending)) {
        _loadRequests.push_back({file, std::make_unique<datamng::AsyncFileLoader>(path.c_str())});
    }
}

bool FlashManager::hasMoreRequests() const {
    return !_loadRequests.empty();
}

void FlashManager::processLoadRequests() {
    while (!_loadRequests.empty()) {
        tq::trace::NamedScope const profile("swf::FlashManager::processLoadRequests");
        datamng::AsyncFileLoader& loader = *_loadRequests.front().loader;
        loader.start();
        // A request that fails to start doesn't count as the step.
        bool const takesStep = !loader.isFinished();
        if (takesStep) {
            loader.update();
        }
        if (loader.isFinished()) {
            _finishFirstRequest();
        }
        if (takesStep) {
            return;
        }
    }
}

void FlashManager::_finishFirstRequest() {
    LoadRequest const& request = _loadRequests.front();
    // A loader that is done is not enough: the file must also yield its data, or the request
    // counts as failed.
    if (request.loader->getState() == LoaderState::Done && request.file.getChecked()) {
        _addLoaded(request.file);
    } else {
        OVS_LOG_ERROR(managerLogChannel) << "Failed to load dswf " << request.file.getFileName()
                                         << ": AsyncFileLoader returned StatusError";
    }
    // This ends the life of the request referred to above, so it has to come last.
    _loadRequests.erase(_loadRequests.begin());
}

void FlashManager::_addFlashRef(FlashRef& ref) {
    // Taken out first, so that a reference that changes its level isn't compared with itself.
    _flashRefs.erase(ref);
    FlashRef* above = nullptr;
    // Searching from the top stops at the first level that isn't higher. With levels 10, 50, 50,
    // 60, a new 50 goes before the 60 and so behind both others; a new 70 finds nothing above it
    // and goes to the end.
    for (FlashRef* other = _flashRefs.last(); other && other->level() > ref.level();
         other = _flashRefs.previous(*other)) {
        above = other;
    }
    _flashRefs.insertBefore(above, ref);
}

void FlashManager::update(float seconds) {
    ThreadSafeMovieControllerListener::processRpcGroup();
    processLoadRequests();
    // All are marked before any advances, so a reference that a listener creates during the walk
    // waits for the next update.
    for (FlashRef& ref : _flashRefs) {
        ref._isDue = true;
    }
    while (_advanceDueRefs(seconds)) {
    }
}

bool FlashManager::_advanceDueRefs(float seconds) {
    bool hasAdvanced = false;
    for (FlashRef& ref : _flashRefs) {
        // The mark is cleared before the update, whose listeners may move this reference further
        // up the list, where it would be advanced twice, or destroy it. Paused ones lose it too,
        // or the loop in update would never end.
        if (std::exchange(ref._isDue, false)) {
            hasAdvanced = true;
            if (!ref.isPaused()) {
                // A listed reference has an instance, so there is no null test.
                ref.getFlashInstance()->update(seconds * ref.playSpeed());
            }
        }
    }
    return hasAdvanced;
}

void FlashManager::render(uint32_t minLevel, uint32_t maxLevel, bool resetsHitTester) {
    if (resetsHitTester) {
        resetHitTester();
    }
    for (FlashRef const& ref : _flashRefs) {
        // The list ascends by level, so nothing further on can be in range.
        if (ref.level() > maxLevel) {
            break;
        }
        if (ref.level() >= minLevel && !ref.isHidden()) {
            ref.getFlashInstance()->render();
        }
    }
    rend::FastHUDRenderer::instance()->flush();
}

Charaster* FlashManager::pick(float x, float y, FlashInstance** outInstance) {
    // Keeps the drawing thread from changing the record of what was drawn during the search.
    PlayerLock const lock;
    if (prick::Pricker const* const hitTester = prick::Pricker::instance()) {
        return hitTester->prick(x, y, outInstance);
    }
    if (outInstance) {
        *outInstance = nullptr;
    }
    return nullptr;
}

void FlashManager::resetHitTester() {
    if (prick::Pricker* const hitTester = prick::Pricker::instance()) {
        hitTester->reset();
    }
}

} // namespace swf

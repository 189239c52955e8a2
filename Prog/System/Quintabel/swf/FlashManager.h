#pragma once

#include "cstl/Singleton.h"
#include "swf/FlashInstanceCreationData.h"
#include "swf/FlashRef.h"

#include <memory>
#include <span>
#include <vector>

namespace datamng {
class AsyncFileLoader;
}

namespace swf {

class Charaster;

/// Loads movies by name, and advances and draws all that a `FlashRef` shows. Names compare like paths, and
/// may hold folders. It belongs to the thread that creates it, which also hears the thread-safe listeners'
/// events.
class FlashManager : public cstl::Singleton<FlashManager> {
public:
    static constexpr char const* defaultPath = "dswf/%s.dswf";

    FlashManager();
    ~FlashManager();

    /// Blocks unless the movie is loaded already. Null when it is missing or damaged, which the loader logs.
    FlashInstanceCreationData* loadFlash(char const* name) { return loadFlashFile(name).get(); }
    /// The same, as `FlashInstance::create` takes it.
    MovieFile loadFlashFile(char const* name);
    /// Loads the movies that the drives of `fs::System` list for a mask such as "menu*".
    void loadFlashByMask(char const* mask);
    void loadAllFlash() { loadFlashByMask("*"); }

    bool isLoaded(char const* name) const { return getDataByName(name) != nullptr; }
    /// Never loads.
    FlashInstanceCreationData* getDataByName(char const* name) const;
    std::span<MovieFile const> getLoadedFiles() const { return _loadedData; }

    /// Also calls off a pending request. The data itself stays until its last instance has gone.
    void unloadFlash(char const* name);
    /// Also drops the pending requests.
    void unloadAll();

    /// Loads without blocking, one movie after the other. Each `processLoadRequests` takes one step.
    void addLoadRequest(char const* name);
    bool hasMoreRequests() const;
    void processLoadRequests();

    /// Delivers the queued listener events, takes a loading step, and advances the references.
    void update(float seconds);
    /// Draws the references of these levels, both included, and flushes the HUD renderer.
    void render(uint32_t minLevel, uint32_t maxLevel, bool resetsHitTester);

    /// The named shape or text that was last drawn at a pixel, or null. `outInstance` may be null.
    static Charaster* pick(float x, float y, FlashInstance** outInstance = nullptr);
    /// Forgets what was drawn. For the thread that draws, which holds the `PlayerLock` from here until it has
    /// drawn anew if another thread picks meanwhile.
    static void resetHitTester();

private:
    friend FlashRef;

    struct LoadRequest {
        MovieFile file;
        std::unique_ptr<datamng::AsyncFileLoader> loader;
    };

    /// Behind all others of its level.
    void _addFlashRef(FlashRef& ref);
    /// Does nothing when the file has an entry already.
    void _addLoaded(MovieFile const& file);
    void _finishFirstRequest();
    /// False when none was due. A listener may move a reference below the walk before its turn, so one walk
    /// is not always enough.
    bool _advanceDueRefs(float seconds);

    /// By ascending level.
    cstl::SafeExclusiveBDList<FlashRef> _flashRefs;
    std::vector<MovieFile> _loadedData;
    std::vector<LoadRequest> _loadRequests;
};

} // namespace swf

#include "gmd/Manager.h"

#include "gfx/LineRenderer/LineRenderer.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gmd/DrawLock.h"
#include "mem/CreatePool.h"
#include "ovs/Settings.h"
#include "rend/FastHUDRenderer.h"

#include <algorithm>

namespace gmd {

Manager::Memory::Memory() {
    auto const bytes = static_cast<size_t>(std::max(configuration(), 0));
    mem::createBufferPool(_gmdMemPool, "gamelib-gmd-debugrender", bytes, mem::defaultPool(), true);
    DummyCreator::createAll(_gmdMemPool);
}

Manager::Memory::~Memory() {
    DummyCreator::destroyAll(_gmdMemPool);
    _gmdMemPool.reset();
}

Manager::Manager() {
    // The collection exists only once the application's kernel has started.
    if (gmp::pHdlCmdManagerCollection) {
        _commands.emplace(_renderSets);
    }
}

Manager::~Manager() = default;

PrimitiveLive* Manager::put(Primitive* primitive) {
    if (primitive && !primitive->isDummy()) {
        add(primitive);
        if (PrimitiveLive* const entry = _liveList.adopt(*primitive)) {
            return entry;
        }
        safeDestroy(primitive);
    }
    return DummyHolder<PrimitiveLive>::get();
}

void Manager::tick(float elapsed, unsigned mode) {
    DrawLock const lock;
    _accumulatedTime = mode == _timeMode ? _accumulatedTime + elapsed : elapsed;
    _timeMode = mode;
    // What has expired on the render thread.
    _liveList.destroyExpired();
}

void Manager::render(cam::Camera* camera) {
    {
        DrawLock const lock;
        _liveList.age(std::exchange(_accumulatedTime, 0), _drawList);
        _timeMode = TimeRendered;
    }
    if (std::this_thread::get_id() == _ownThread) {
        _liveList.destroyExpired();
    }
    if (camera && _hud) {
        // Includes the flush, since a batch may still need the texture of a primitive's font.
        DrawLock const lock;
        _drawList.draw(*camera);
        _hud->flush();
    }
}

} // namespace gmd

/*
 * Walks the map handlers for a scene loader and remembers in each one which opening hooks
 * succeeded, so that the closing calls reach only those. Handlers join a collection in their
 * constructor, through global pointers that a `SceneHandlerCollections` object sets and clears.
 * Without such an object the map calls do nothing.
 */
#include "gprj/SceneHandlers.h"

#include <utility>

namespace gprj {
namespace {

template <class Visit>
void forEachMapHandler(Visit visit) {
    if (pHdlMapInitCollection) {
        for (HDL_MAP_INIT& handler : *pHdlMapInitCollection) {
            visit(handler);
        }
    }
}

} // namespace

HDL_RENDER_SCN::Collection* pHdlRenderScnCollection = nullptr;
HDL_MAP_INIT::Collection* pHdlMapInitCollection = nullptr;

HDL_RENDER_SCN::HDL_RENDER_SCN(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_MAP_INIT::HDL_MAP_INIT(int priority) : Handler(priority) {
    join(pHdlMapInitCollection);
}

void HDL_MAP_INIT::callOnMapLoading() {
    forEachMapHandler([](HDL_MAP_INIT& handler) { handler._loaded = handler.OnMapLoading(); });
}

void HDL_MAP_INIT::callOnMapStarting() {
    forEachMapHandler([](HDL_MAP_INIT& handler) { handler._started = handler.OnMapStarting(); });
}

void HDL_MAP_INIT::callOnMapStopping() {
    forEachMapHandler([](HDL_MAP_INIT& handler) {
        // The flag is cleared before the hook runs, so a repeated stop doesn't call it twice and
        // nothing touches the handler afterwards.
        if (std::exchange(handler._started, false)) {
            handler.OnMapStopping();
        }
    });
}

// Starting over doesn't repeat a hook, since the flag of each handler already called is down. With
// A, B and C loaded, the calls go C, B, A.
void HDL_MAP_INIT::callOnMapUnloaded() {
    HDL_MAP_INIT* handler = pHdlMapInitCollection ? pHdlMapInitCollection->last() : nullptr;
    while (handler) {
        if (std::exchange(handler->_loaded, false)) {
            handler->OnMapUnloaded();
            // The hook may have destroyed any handler, so the walk starts over.
            handler = pHdlMapInitCollection->last();
        } else {
            handler = Collection::previous(*handler);
        }
    }
}

SceneHandlerCollections::SceneHandlerCollections() {
    pHdlRenderScnCollection = &_render;
    pHdlMapInitCollection = &_mapInit;
}

SceneHandlerCollections::~SceneHandlerCollections() {
    // The pointers go first; the collections themselves are destroyed after this body.
    pHdlRenderScnCollection = nullptr;
    pHdlMapInitCollection = nullptr;
}

} // namespace gprj

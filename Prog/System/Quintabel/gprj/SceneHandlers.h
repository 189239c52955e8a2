#pragma once

#include "gmp/Handler.h"

namespace gprj {

class HDL_RENDER_SCN;
class HDL_MAP_INIT;

// Null while no `SceneHandlerCollections` object exists.
extern cstl::SafeExclusiveBDList<HDL_RENDER_SCN>* pHdlRenderScnCollection;
extern cstl::SafeExclusiveBDList<HDL_MAP_INIT>* pHdlMapInitCollection;

/// For programs that draw through the kernel. The game's frame doesn't walk this collection.
class HDL_RENDER_SCN : public gmp::Handler<HDL_RENDER_SCN> {
public:
    explicit HDL_RENDER_SCN(int priority = gmp::defaultPriority,
                            Collection* collection = pHdlRenderScnCollection);

    virtual void OnRender() = 0;
};

/// Follows a scene loader through a map's life. A closing hook is called only if its opening one answered
/// true.
class HDL_MAP_INIT : public gmp::Handler<HDL_MAP_INIT> {
public:
    explicit HDL_MAP_INIT(int priority = gmp::defaultPriority);

    virtual bool OnMapLoading() { return true; }
    virtual void OnMapUnloaded() {}

    virtual bool OnMapStarting() { return true; }
    virtual void OnMapStopping() {}

    // What a scene loader calls, in this order. Only the last goes through the handlers in reverse.
    static void callOnMapLoading();
    static void callOnMapStarting();
    static void callOnMapStopping();
    static void callOnMapUnloaded();

private:
    bool _loaded = false;
    bool _started = false;
};

/// Owns the two collections and sets the pointers above. The kernel has one; a test may make its own.
class SceneHandlerCollections {
public:
    SceneHandlerCollections();
    ~SceneHandlerCollections();

private:
    HDL_RENDER_SCN::Collection _render;
    HDL_MAP_INIT::Collection _mapInit;
};

} // namespace gprj

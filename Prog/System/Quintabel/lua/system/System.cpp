/*
 * Owns the single Lua state that scripts run in, from `init` to `term`. `init` creates the `Host`,
 * then the heap, the state and the managers, and boots the libraries and scripts in protected
 * mode; if a step fails, `term` takes down whatever exists. The accessors go through the `host`
 * pointer and give null, empty or false values without one. Hooks installed in the Lua library
 * report the closing of the state and ask how much heap is left.
 */
#include "lua/system/System.h"

#include "debug/lua/DebugInfoManager.h"
#include "lua/ModuleManager.h"
#include "lua/bind/Handle.h"
#include "lua/memory/Allocator.h"
#include "lua/system/BootChunks.h"
#include "lua/system/Instance.h"
#include "lua/system/LuaErrorHandler.h"
#include "ovs/Fatal.h"
#include "ovs/Log.h"
#include "thread/Thread.h"

#include <atomic>
#include <optional>

namespace lua::system {

constinit Instance* lua_instance = nullptr;

namespace {

using debug::lua::DebugInfoManager;

/// All that exists between init and term.
struct Host {
    // Declared first and so destroyed last, after the members that may still refer to the heap.
    std::unique_ptr<memory::Allocator> allocator;
    lua_State* state = nullptr;
    LuaErrorHandler errorHandler;
    std::optional<Instance> instance;
    bool isClosing = false;
};

// A plain pointer: a program that ends from inside a script must not have the state closed under it.
constinit Host* host = nullptr;
constinit uint32_t serial = 1;
// Zero while no thread may enter Lua.
constinit std::atomic<thread::ThreadId> luaThread = 0;

void onStateEvent(lua_State* state, int event) {
    // Hooks are shared by all states in the process, so events of any other state are ignored.
    if (event == LUA_STATECLOSE && host && state == host->state) {
        // The last finaliser has run, and the state is about to be freed.
        bind::detail::destroyScriptObjects(state);
        ++serial;
    }
}

/// The collector ends its next cycle within this.
size_t heapRoom(lua_State* state) {
    // A state still under construction is not yet `host->state` and gets the large fallback value.
    return host && state == host->state ? host->allocator->renewReserve() : SIZE_MAX / 2;
}

int onUnprotectedError(lua_State* state) {
    OVS_LOG_FATAL(logChannel) << "unprotected error: " << errorText(state);
    ovs::fatalError(errorText(state));
}

/// Runs in protected mode, because a small heap may run out at any point.
int boot(lua_State* state) {
    luaL_openlibs(state);
    // Set before the boot chunks run, so that code they reach can already use `lua_instance`.
    lua_instance = &host->instance.emplace(state, host->errorHandler);
    if (!runBootChunks(*lua_instance)) {
        // The chunk's own error has been reported by now; this one only makes `lua_cpcall` fail in
        // `openState`.
        return luaL_error(state, "a boot chunk failed");
    }
    return 0;
}

bool openState(char const* scriptRoot, unsigned heapBytes) {
    host->allocator = memory::createAllocator(heapBytes);
    host->state = host->allocator ? host->allocator->newState() : nullptr;
    if (!host->state) {
        OVS_LOG_FATAL(logChannel) << "cannot create the Lua state in a heap of " << heapBytes << " bytes";
        return false;
    }
    lua_atpanic(host->state, &onUnprotectedError);
    // Both managers must exist before `boot`, which registers the module manager's bindings. On
    // failure nothing is undone here, as `init` calls `term`.
    DebugInfoManager::createInstance(host->state);
    ModuleManager::createInstance(scriptRoot);
    if (lua_cpcall(host->state, &boot, nullptr) != 0) {
        OVS_LOG_FATAL(logChannel) << "cannot start the Lua state: " << errorText(host->state);
        return false;
    }
    return true;
}

} // namespace

bool init(char const* scriptRoot, unsigned heapBytes) {
    if (host) {
        OVS_LOG_ERROR(logChannel) << "the Lua host is running already";
        return false;
    }
    lua_statehooks = {&onStateEvent, &bind::detail::onUserdataFreed, &heapRoom};
    host = new Host;
    // Set before the boot, so that `isLuaThread` already holds for code run by the chunks.
    luaThread = thread::getCurrentThreadId();
    if (!openState(scriptRoot, heapBytes)) {
        term();
        return false;
    }
    return true;
}

void term() {
    if (!host) {
        return;
    }
    if (host->state) {
        // Also emitted when `init` fails with a state already made, so listeners may find
        // `lua_instance` null.
        stateClosingEvent().emit();
        host->isClosing = true;
        lua_close(host->state);
        host->state = nullptr;
    }
    // Cleared only after `lua_close`, because finalisers may run code that checks `isLuaThread`.
    luaThread = 0;
    lua_instance = nullptr;
    bind::ClassInfo::forgetClassTables();
    ModuleManager::destroyInstance();
    DebugInfoManager::destroyInstance();
    // `host` becomes null before the destructors run, so the accessors called from them see no
    // host.
    delete std::exchange(host, nullptr);
}

lua_State* state() {
    return host ? host->state : nullptr;
}

mem::PoolPtr const& getAllocatorPool() {
    return host && host->allocator ? host->allocator->pool() : mem::PoolPtr::nullPoolPtr;
}

bool releaseHeapReserve() {
    return host && host->allocator && host->allocator->releaseReserve();
}

cstl::Event0<cstl::PolicyMultithreadUnsafe>& stateClosingEvent() {
    // Static, so subscriptions do not depend on a running host and last from one state to the
    // next.
    static cstl::Event0<cstl::PolicyMultithreadUnsafe> event;
    return event;
}

bool isClosing() {
    return host && host->isClosing;
}

uint32_t stateSerial() {
    return serial;
}

bool isLuaThread() {
    // Relaxed order is enough: the value is only compared with the caller's own id and guards no
    // other data.
    return luaThread.load(std::memory_order_relaxed) == thread::getCurrentThreadId();
}

} // namespace lua::system

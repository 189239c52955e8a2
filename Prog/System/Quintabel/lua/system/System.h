#pragma once

#include "cstl/Event.h"
#include "mem/Pool.h"

#include <cstdint>

struct lua_State;

/// The Lua host: the one state that runs the game's scripts. Everything here belongs to the thread that
/// called `init`, the UI thread, unless it says otherwise.
namespace lua::system {

class Instance;

/// Null while the host is not running.
extern Instance* lua_instance;

/// Makes the heap, the state and the module manager, and runs the boot chunks. On failure it logs why and
/// leaves nothing behind.
bool init(char const* scriptRoot, unsigned heapBytes);

/// Closes the state, which destroys every object that Lua or a script owns, and frees the heap. Does nothing
/// when the host is not running.
void term();

/// The main thread of the state, or null.
lua_State* state();

/// The Lua heap, in which bound classes make their objects. Empty while the host is not running.
mem::PoolPtr const& getAllocatorPool();

/// After a request to that pool has failed: lets go of what the heap holds back for this, and has all garbage
/// collected soon. False when there is no use in trying again.
bool releaseHeapReserve();

/// Emitted by `term` while the state still works: whoever holds Lua values lets go of them here.
cstl::Event0<cstl::PolicyMultithreadUnsafe>& stateClosingEvent();

/// Whether `term` has begun to run the finalisers.
bool isClosing();

/// Changes whenever a state has closed.
uint32_t stateSerial();

/// Whether the host is running and the caller may enter it. Any thread.
bool isLuaThread();

} // namespace lua::system

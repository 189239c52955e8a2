/*
 * Lets Lua construct net::http::FileLoader objects and start their two asynchronous loads, with
 * nil accepted among the arguments of all three calls.
 */
#include "game/net/http/FileLoader.h"
#include "lua/bind/Namespace.h"
#include "luax/Object.h"

using namespace lua::bind;
using net::http::FileLoader;

void registerNetHttpBindings(lua_State* state) {
    Namespace(state, "net.http")
        .beginClass<FileLoader>("FileLoader")
        .constructor<NilAllowed, char const*, int, char const*>()
        .method<&FileLoader::loadAsync, NilAllowed>("loadAsync")
        .method<&FileLoader::loadAndSaveAsync, NilAllowed>("loadAndSaveAsync");
}

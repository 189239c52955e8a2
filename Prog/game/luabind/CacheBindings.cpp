/*
 * Gives scripts the namespace `cache`, where they ask the driver holder whether something is in
 * the cache and clear it with a free function.
 */
#include "game/cache/Cache.h"
#include "game/gm/CacheDriverHolder.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using cache::CacheDriverHolder;

void registerCacheBindings(lua_State* state) {
    Namespace space(state, "cache");
    space.beginClass<CacheDriverHolder>("CacheDriverHolder")
        .singleton("instance")
        .method<&CacheDriverHolder::isInCache>("isInCache");
    space.function<&cache::clearCache>("clearCache");
}

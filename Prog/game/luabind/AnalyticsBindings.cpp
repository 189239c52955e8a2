/*
 * Opens analytics to scripts in two namespaces: one has the free functions that start and end it,
 * the other the manager class, whose instance function gives the object to log through.
 */
#include "game/analytics/Manager.h"
#include "lua/bind/Namespace.h"
#include "luax/Table.h"

using namespace lua::bind;
using analytics::Manager;

void registerAnalyticsBindings(lua_State* state) {
    Namespace(state, "analyticsHelper")
        .function<&analyticsHelper::init, NilAllowed>("init")
        .function<&analyticsHelper::term>("term");

    Namespace(state, "analytics")
        .beginClass<Manager>("Manager")
        .function<&Manager::instance>("instance")
        .method<&Manager::logEvent, NilAllowed>("logEvent")
        .method<&Manager::logEventWithParams, NilAllowed>("logEventWithParams");
}

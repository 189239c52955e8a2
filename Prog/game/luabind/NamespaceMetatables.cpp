/*
 * Switches on lookup for a fixed set of Lua namespaces, and variable writes for two of them. Two
 * tables of paths drive it, and each path is opened as a NamespaceScope just long enough to enable
 * one feature. A namespace registered elsewhere gets neither feature here until its path is added,
 * as is the case for "math", "gmd" and "gm_time".
 */
#include "lua/bind/Scope.h"

using lua::bind::NamespaceScope;

namespace {

/// The namespaces that answer constants, variables and functions that they do not hold. "" is the globals
/// table.
constexpr char const* namespacesWithLookup[] = {"ovs",
                                                "bitops",
                                                "asset",
                                                "model",
                                                "swf",
                                                "sbf2",
                                                "cache",
                                                "shop",
                                                "utils",
                                                "bugReport",
                                                "championship",
                                                "analyticsHelper",
                                                "tournamentProto",
                                                "ui",
                                                "input",
                                                "timer",
                                                "ap",
                                                "utils.adwords",
                                                "utils.mat",
                                                "monetizationHelper",
                                                "chat",
                                                "",
                                                "gprj",
                                                "splash",
                                                "terminate",
                                                "mana",
                                                "billing",
                                                "playerstorage",
                                                "lua_math_helper",
                                                "fs",
                                                "traffic_proxy",
                                                "utils.adtrack",
                                                "str",
                                                "app_version",
                                                "gm",
                                                "utils.stringUtils",
                                                "model.events",
                                                "social"};

// Both paths stand in the lookup table as well, so their variables can be read and written. In
// "gprj" these include pLoaderAddress and AppBase.
constexpr char const* namespacesWithVariables[] = {"ovs", "gprj"};

} // namespace

void registerLuaNamespaceMetatables(lua_State* state) {
    // A dotted path is a separate entry from its parent: "utils" and "utils.mat" are both listed,
    // and "model.events" stands beside "model". Listing a parent is thus not taken to cover its
    // children, so a new nested namespace needs its own line.
    for (char const* path : namespacesWithLookup) {
        NamespaceScope(state, path).enableLookup();
    }
    // This second pass starts when lookup is on for the whole first table. Namespaces outside the
    // shorter table do not get variable writes from this function, even if they answer lookups.
    for (char const* path : namespacesWithVariables) {
        NamespaceScope(state, path).enableVariableWrites();
    }
}

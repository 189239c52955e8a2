/*
 * Gives Lua the application, its loader and its configuration through the "gprj" namespace, which
 * the translator and language classes share. The loader and the application are variables, and the
 * classes registered after them set out what a script can call on those objects.
 */
#include "gprj/Application.h"
#include "gprj/ConfigParams.h"
#include "gprj/Loader.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using namespace gprj;

namespace {

/// It asks the current loader, whichever one self is.
sbf2::SBF_LOADER_FAST* getSbfLoader(LOADER const&) {
    // Without a current loader the result is null, so the call does not go through a null pointer.
    return pLoaderAddress ? pLoaderAddress->GetSBFLoader() : nullptr;
}

char const* enumFolder(CONFIG_PARAMS const& self, char const* alias, int index) {
    return self.EnumFolder(alias, index);
}

} // namespace

void registerKernelBindings(lua_State* state) {
    Namespace space(state, "gprj");
    // The template takes the address of each global and not the pointer it holds at this moment.
    space.variable<&pLoaderAddress>("pLoaderAddress").variable<&AppBase>("AppBase");

    space.beginClass<CONFIG_PARAMS>("CONFIG_PARAMS")
        .singleton("instance")
        .method<&CONFIG_PARAMS::IsDevMode>("IsDevMode")
        .method<&enumFolder>("EnumFolder");

    space.beginClass<LOADER>("LOADER")
        .method<&LOADER::LoadScene>("LoadScene")
        .method<&LOADER::ForceUnloader>("ForceUnloader")
        .method<&getSbfLoader>("GetSBFLoader")
        .method<&LOADER::GetFullName>("GetFullName");

    space.beginClass<APPLICATION_BASE>("APPLICATION_BASE")
        .base<ovs::APPLICATION>()
        .method<&APPLICATION_BASE::SetIdle>("SetIdle")
        .method<&APPLICATION_BASE::ClearIdle>("ClearIdle")
        .method<&APPLICATION_BASE::IsIdle>("IsIdle")
        .method<&APPLICATION_BASE::setShutdown>("setShutdown");
}

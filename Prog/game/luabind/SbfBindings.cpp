/*
 * Exposes the sbf2 file loaders to Lua. A script constructs a SBF_LOADER_FAST or finds one by name
 * through the LOADER_CLASS singleton, then loads and unloads files with it and asks for its state.
 * The result codes are constants of DEBUG_INFO.
 */
#include "lua/bind/Namespace.h"
#include "sbf2/LoaderClass.h"
#include "sbf2/Tables.h"

using namespace lua::bind;
using namespace sbf2;

namespace sbf2 {
// Needs no definition, because it only names the class that holds the result codes.
struct DEBUG_INFO;
}

namespace {

/// Scripts pass an object and a number after the path, which nothing uses.
SBF_RC loadPrimary(SBF_LOADER_FAST& loader, char const* path, AnyValue, AnyValue) {
    return loader.LoadPrimarySBF(path);
}

// fileId is a reference and is handed on as one, so an id set by FindLoader is not lost in a copy.
SBF_LOADER_FAST* findLoader(LOADER_CLASS const& loaders, char const* name, uint8_t& fileId) {
    return loaders.FindLoader(name, fileId);
}

} // namespace

void registerSbfBindings(lua_State* state) {
    Namespace sbf(state, "sbf2");
    sbf.beginClass<SBF_LOADER_FAST>("SBF_LOADER_FAST")
        .constructor<>()
        .method<&loadPrimary, NilAllowed>("LoadPrimarySBF")
        .method<&SBF_LOADER_FAST::UnloadPrimarySBF>("UnloadPrimarySBF")
        .method<&SBF_LOADER_FAST::ProcessYield>("ProcessYield")
        .method<&SBF_LOADER_FAST::IsPrimarySBFLoad>("IsPrimarySBFLoad")
        .method<&SBF_LOADER_FAST::IsLoaderIdle>("IsLoaderIdle")
        .method<&SBF_LOADER_FAST::isParseQueueEmpty>("isParseQueueEmpty")
        .method<&SBF_LOADER_FAST::GetPrimarySBFName>("GetPrimarySBFName")
        .method<&SBF_LOADER_FAST::GetFileInfo>("GetFileInfo")
        .method<&SBF_LOADER_FAST::FindFileName, NilAllowed>("FindFileName")
        .method<&SBF_LOADER_FAST::GetFileCount>("GetFileCount")
        .method<&SBF_LOADER_FAST::LoadSBFFile>("LoadSBFFile")
        .method<&SBF_LOADER_FAST::UnLoadSBFFile>("UnLoadSBFFile");

    sbf.beginClass<LOADER_CLASS>("LOADER_CLASS")
        .singleton("instance")
        .method<&findLoader, NilAllowed>("FindLoader");

    // LoadPrimarySBF returns an SBF_RC, which scripts can compare with these constants.
    sbf.emptyClass<DEBUG_INFO>("DEBUG_INFO")
        .constant("SBF_RC_SUCCESS", SBF_RC_SUCCESS)
        .constant("SBF_RC_IN_PROGRESS", SBF_RC_IN_PROGRESS)
        .constant("SBF_RC_PENDING", SBF_RC_PENDING)
        .constant("SBF_RC_NO_MEMORY", SBF_RC_NO_MEMORY)
        .constant("SBF_RC_NO_FILE", SBF_RC_NO_FILE)
        .constant("SBF_RC_FAIL", SBF_RC_FAIL);
}

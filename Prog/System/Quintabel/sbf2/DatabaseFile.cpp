/*
 * Loads the primary file at start-up in slices of 150 ms until the loader ends or stalls, then
 * gives it 4 ms of work in each new frame. A failed init() cleans up through term(), which does
 * nothing while no primary file is named.
 */
#include "sbf2/DatabaseFile.h"

#include "ovs/Log.h"
#include "ovs/Settings.h"
#include "sbf2/HdlImport.h"

namespace sbf2 {
namespace {

constexpr uint32_t startUpBudgetMilliseconds = 150;
constexpr uint32_t frameBudgetMilliseconds = 4;

/// Null when none is set.
char const* databasePath() {
    ovssOPTION const* const setting = _ovssFindOption("DBFile", false);
    // A size of one leaves room for nothing but a terminator, so it counts as unset.
    bool const isSet = setting && setting->type == OVSS_TYPE_STRING && setting->bytes.size() > 1;
    return isSet ? setting->bytes.data() : nullptr;
}

} // namespace

bool DatabaseFile::init() {
    char const* const path = databasePath();
    if (!path) {
        return true;
    }
    SBF_RC status = _loader.LoadPrimarySBF(path);
    while (isUnderWay(status) && !_loader.isStalled()) {
        status = _loader.ProcessYield(startUpBudgetMilliseconds);
    }
    if (status != SBF_RC_SUCCESS) {
        OVS_LOG_ERROR(logChannel) << "DB file wasn't loaded " << int{status};
        term();
    }
    return status == SBF_RC_SUCCESS;
}

void DatabaseFile::term() {
    if (_loader.GetPrimarySBFName()) {
        // Importers hear of the release before anything is unloaded.
        HDL_IMPORT_CLASS::NotifyLoaderRelease(_loader);
        _loader.UnloadPrimarySBF();
        _loader.ProcessYield(0);
    }
}

void DatabaseFile::OnNewFrame() {
    _loader.ProcessYield(frameBudgetMilliseconds);
}

} // namespace sbf2

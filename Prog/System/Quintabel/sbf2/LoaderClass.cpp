#include "sbf2/LoaderClass.h"

#include "ovs/TokenList.h"
#include "sbf2/LoaderImp.h"
#include "str/CString.h"

namespace sbf2 {
namespace {

int fileIdIn(SBF_LOADER_FAST const& loader, char const* name, int flags) {
    if ((flags & LOADER_CLASS::ByPrimaryPath) && str::equalsI(loader.GetPrimarySBFName(), name)) {
        return 0;
    }
    // The empty name is that of the primary file's record.
    return (flags & LOADER_CLASS::ByFileName) && name[0] != '\0' ? loader.FindFileName(name) : noFile;
}

bool switchProfiler(char const* argument) {
    std::string_view const word = argument ? argument : "";
    bool const isOn = word == "1" || str::equalsI(word, "on");
    if (!isOn && word != "0" && !str::equalsI(word, "off")) {
        return false;
    }
    HDL_IMPORT_CLASS::EnableProfiler(isOn);
    return true;
}

} // namespace

LOADER_CLASS::LOADER_CLASS(size_t capacity) : _loaders(capacity) {}

LOADER_CLASS::~LOADER_CLASS() {
    // The collection would destroy them, but they belong to their handles.
    _loaders.forEach([this](_SBF_LOADER_FAST_IMP const& loader) { _loaders.remove(&loader); });
}

SBF_LOADER_FAST* LOADER_CLASS::FindLoader(char const* name, uint8_t& fileId, int flags) const {
    for (size_t place = 0; name && place < _loaders.getCount(); ++place) {
        _SBF_LOADER_FAST_IMP const* const loader = _loaders.at(place);
        int const found = loader ? fileIdIn(loader->owner(), name, flags) : noFile;
        if (found != noFile) {
            fileId = static_cast<uint8_t>(found);
            return &loader->owner();
        }
    }
    return nullptr;
}

gmp::CommandResult LOADER_CLASS::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    char const* const argument = tokens.getToken(1);
    if (str::equalsI(commandWord, "LoadSbfFile")) {
        return gmp::commandResult(_request(argument, &SBF_LOADER_FAST::LoadSBFFile));
    }
    if (str::equalsI(commandWord, "UnLoadSbfFile")) {
        return gmp::commandResult(_request(argument, &SBF_LOADER_FAST::UnLoadSBFFile));
    }
    if (str::equalsI(commandWord, "ImporterProfiler")) {
        return gmp::commandResult(switchProfiler(argument));
    }
    return gmp::CMD_NOT_MINE;
}

bool LOADER_CLASS::_request(char const* name, SBF_RC (SBF_LOADER_FAST::*request)(int)) const {
    uint8_t fileId = 0;
    SBF_LOADER_FAST* const loader = FindLoader(name, fileId);
    return loader && !isFailure((loader->*request)(fileId));
}

} // namespace sbf2

/*
 * Keeps the live importers in one list, which their constructors and destructors maintain, for
 * lookup by type name and for release notices.
 */
#include "sbf2/HdlImport.h"

#include "str/CString.h"

namespace sbf2 {
namespace {

cstl::ExclusiveBidirectionalList<HDL_IMPORT>& importers() {
    // Made on first use, so importers that are static objects can register whatever the order of
    // initialization.
    static cstl::ExclusiveBidirectionalList<HDL_IMPORT> list;
    return list;
}

} // namespace

HDL_IMPORT::HDL_IMPORT(char const* typeName) : _typeName(typeName) {
    importers().push_back(*this);
}

HDL_IMPORT::~HDL_IMPORT() {
    importers().erase(*this);
}

HDL_IMPORT* HDL_IMPORT_CLASS::Find(char const* typeName) {
    for (HDL_IMPORT& importer : importers()) {
        if (str::equalsI(importer.GetTypeName(), typeName)) {
            return &importer;
        }
    }
    return nullptr;
}

void HDL_IMPORT_CLASS::NotifyLoaderRelease(SBF_LOADER_FAST& loader) {
    for (HDL_IMPORT& importer : importers()) {
        importer.OnLoaderRelease(loader);
    }
}

} // namespace sbf2

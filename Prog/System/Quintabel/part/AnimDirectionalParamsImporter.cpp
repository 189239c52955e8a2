/*
 * Turns a resource's bytes into a parameter record within their own buffer and hands it to the
 * loader; unloading destroys it there.
 */
#include "part/AnimDirectionalParamsImporter.h"

#include "datacompile/ext/sbf2/InPlace.h"
#include "ovs/Log.h"
#include "part/AnimDirectionalParams.h"
#include "sbf2/LoaderFast.h"

namespace part {

bool AnimDirectionalParamsImporter::OnLoadContent(sbf2::ImportContent const& content) {
    // Checked before the bytes are touched, since the record is used in its stored layout.
    if (content.version != version) {
        OVS_LOG_ERROR(typeName) << "Wrong AnimDirectionalParams version";
        return false;
    }
    auto* const params =
        datacompile::ext::sbf2::loadInPlace<AnimDirectionalParams>(nullptr, content.data, content.reader);
    content.loader.SetEntryObject(content.entry, params);
    return params != nullptr;
}

void AnimDirectionalParamsImporter::OnUnloadContent(sbf2::ImportContent const& content) {
    datacompile::ext::sbf2::destroyInPlace(content.data, content.reader);
}

} // namespace part

/*
 * Turns the bytes of a collision resource into live shapes inside the resource's own memory, and
 * destroys them there on unload.
 */
#include "coll/ext/imp/ShapeImporter.h"

#include "coll/Shape.h"
#include "datacompile/ext/sbf2/InPlace.h"
#include "ovs/Log.h"
#include "sbf2/LoaderFast.h"

namespace coll::ext::imp {

bool ShapeImporter::OnLoadContent(sbf2::ImportContent const& content) {
    if (content.version != version) {
        ovs::logErrorF("Wrong collision version");
        return false;
    }
    Shape* const root = datacompile::ext::sbf2::loadInPlace<Shape>(nullptr, content.data, content.reader);
    // When loading gives null, the entry's object is set to null too, and the import reports
    // failure.
    content.loader.SetEntryObject(content.entry, root);
    return root != nullptr;
}

void ShapeImporter::OnUnloadContent(sbf2::ImportContent const& content) {
    datacompile::ext::sbf2::destroyInPlace(content.data, content.reader);
}

} // namespace coll::ext::imp

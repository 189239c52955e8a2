/*
 * Connects the resource loader to TextureItem: loading an entry builds its texture in the entry's
 * data, and unloading destroys it there.
 */
#include "gfx/tex/TextureItemImporter.h"

#include "gfx/tex/TextureItem.h"
#include "sbf2/LoaderFast.h"

namespace gfx::tex {

TextureItemImporter::TextureItemImporter() : HDL_IMPORT(TextureItem::typeName) {}

bool TextureItemImporter::OnLoadContent(sbf2::ImportContent const& content) {
    Texture* const texture = TextureItem::load(content.version, content.data, content.reader);
    // After a failure this stores null, and the result below is false.
    content.loader.SetEntryObject(content.entry, texture);
    return texture != nullptr;
}

void TextureItemImporter::OnUnloadContent(sbf2::ImportContent const& content) {
    TextureItem::destroy(content.data, content.reader);
}

} // namespace gfx::tex

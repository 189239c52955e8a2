#pragma once

#include "cstl/Singleton.h"
#include "sbf2/HdlImport.h"

namespace gfx::tex {

/// Imports the `TextureItem`s of resource files. An entry's object is its `Texture`.
class TextureItemImporter final : public sbf2::HDL_IMPORT, public cstl::Singleton<TextureItemImporter> {
public:
    TextureItemImporter();

    bool OnLoadContent(sbf2::ImportContent const& content) override;
    void OnUnloadContent(sbf2::ImportContent const& content) override;
};

} // namespace gfx::tex

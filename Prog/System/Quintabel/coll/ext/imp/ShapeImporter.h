#pragma once

#include "cstl/Singleton.h"
#include "sbf2/HdlImport.h"

namespace coll::ext::imp {

/// Builds the shapes of resource files in place. An entry's object is its root `Shape`.
class ShapeImporter final : public sbf2::HDL_IMPORT, public cstl::Singleton<ShapeImporter> {
public:
    static constexpr char const* typeName = "CollisionShape";
    static constexpr uint32_t version = 44;

    ShapeImporter() : HDL_IMPORT(typeName) {}

    bool OnLoadContent(sbf2::ImportContent const& content) override;
    void OnUnloadContent(sbf2::ImportContent const& content) override;
};

} // namespace coll::ext::imp

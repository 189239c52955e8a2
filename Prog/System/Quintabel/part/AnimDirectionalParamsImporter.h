#pragma once

#include "cstl/Singleton.h"
#include "sbf2/HdlImport.h"

namespace part {

/// Imports parameter records from resource files. An entry's object is its `AnimDirectionalParams`.
class AnimDirectionalParamsImporter final : public sbf2::HDL_IMPORT,
                                            public cstl::Singleton<AnimDirectionalParamsImporter> {
public:
    static constexpr char const* typeName = "AnimDirectionalParams";
    static constexpr uint32_t version = 23;

    AnimDirectionalParamsImporter() : HDL_IMPORT(typeName) {}

    bool OnLoadContent(sbf2::ImportContent const& content) override;
    void OnUnloadContent(sbf2::ImportContent const& content) override;
};

} // namespace part

// Shaders as image types. Images may list them, but materials find their shaders by name and read none of
// this.

#include "datacompile/AutoRegister.h"
#include "gfx/Shader.h"

namespace gfx {
namespace {

struct StoredParamInfo {
    DECLARE_TYPE_ID(StoredParamInfo, typeIdOfName("gfx::Shader::ParamInfo"));

    explicit StoredParamInfo(datacompile::Input& in) { in.relocate(name); }

    void const* name;
    uint32_t description[2];
};

IMAGE_LAYOUT(StoredParamInfo, 12);

} // namespace
} // namespace gfx

DATACOMPILE_REGISTER(gfx::Shader);
DATACOMPILE_REGISTER(gfx::StoredParamInfo);

/*
 * Starts FreeType on the configured pool, reduces it to the modules that TrueType faces need, and
 * makes fonts of a fixed texture size. The component counts as started only once the library
 * exists, and its destructor closes the library while the memory record, a member, is still there.
 */
#include "vectorfont/Manager.h"

#include "cstl/Saturate.h"
#include "gfx/tex/CommonTexture.h"
#include "ovs/Log.h"
#include "rend/FastHUDRenderer.h"
#include "vectorfont/Font.h"
#include "vectorfont/FreeTypeMemoryManager.h"

#include FT_MODULE_H

namespace vectorfont {
namespace {

constexpr char const* logChannel = "vectorfont::Manager";

/// The installed library offers its modules only all together. These go again, which leaves "truetype",
/// "psnames", "sfnt" and "smooth".
constexpr char const* unwantedModules[] = {"autofitter", "type1", "cff",    "t1cid",   "pfr",      "type42",
                                           "winfonts",   "pcf",   "bdf",    "psaux",   "pshinter", "raster1",
                                           "sdf",        "bsdf",  "ot-svg", "otvalid", "gxvalid"};

void addModules(FT_Library library) {
    FT_Add_Default_Modules(library);
    for (char const* name : unwantedModules) {
        // A library built without one of these modules gives null here, and the name is skipped.
        if (FT_Module const module = FT_Get_Module(library, name)) {
            FT_Remove_Module(library, module);
        }
    }
}

} // namespace

Manager::Manager(crt::InitStatus& status)
    : _pool(configuration().pool), _memory(mem::makeOwned<FreeTypeMemoryManager>(_pool, *_pool)) {
    // Unlike `FT_Init_FreeType`, this call accepts a memory record, but it registers no modules,
    // which is why `addModules` has to follow.
    if (FT_Error const error = FT_New_Library(_memory.get(), &_library)) {
        OVS_LOG_ERROR(logChannel) << "FT_Init_FreeType() failed with error " << error;
        return;
    }
    addModules(_library);
    status.setSucceeded();
}

Manager::~Manager() {
    // The library is still null when the start has failed.
    if (FT_Error const error = _library ? FT_Done_Library(_library) : 0) {
        OVS_LOG_ERROR(logChannel) << "FT_Done_Library() failed with error " << error;
    }
}

cstl::RefPtr<Font> Manager::createFont(char const* path, float size, uint32_t hres, uint32_t vres) {
    // The added half rounds to the nearest 64th: 10.51 points are 672.64 units and become 673.
    auto const charSize = cstl::saturate<uint32_t>(size * Font::unitsPerPixel + 0.5f);
    return Font::create(path, charSize, hres, vres, textureSize);
}

} // namespace vectorfont

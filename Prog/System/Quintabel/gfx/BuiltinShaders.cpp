/*
 * Builds the list of shaders whose sources are compiled into the program and gives them to the
 * shader manager. Many entries share a vertex or fragment source, and some differ only in their
 * name and the #define lines that go with them. Other code asks for a shader by its name, as
 * `LineRenderer` does, so a name changed here must change there too. The manager must exist before
 * `registerBuiltinShaders` is called.
 */
#include "gfx/BuiltinShaders.h"

#include "embedded/Bloom.fsh.h"
#include "embedded/Blur.fsh.h"
#include "embedded/DownSample.fsh.h"
#include "embedded/DynamicObject.fsh.h"
#include "embedded/DynamicObject.vsh.h"
#include "embedded/FastHUDRenderer.fsh.h"
#include "embedded/FastHUDRenderer.vsh.h"
#include "embedded/LineRenderer.vsh.h"
#include "embedded/LitTextured.fsh.h"
#include "embedded/LitTextured.vsh.h"
#include "embedded/PolyRenderer.fsh.h"
#include "embedded/PolyRenderer.vsh.h"
#include "embedded/PostProcess.vsh.h"
#include "embedded/ScreenAlignedParticle.fsh.h"
#include "embedded/ScreenAlignedParticle.vsh.h"
#include "embedded/StencilShadowFullScreenQuad.fsh.h"
#include "embedded/StencilShadowFullScreenQuad.vsh.h"
#include "embedded/StencilShadowVolume.fsh.h"
#include "embedded/StencilShadowVolume.vsh.h"
#include "embedded/VertexColor.fsh.h"
#include "gfx/ShaderManager.h"

namespace gfx {
namespace {

using namespace embedded;

constexpr int largestBlurRadius = 6;

/// How many texels across and down each one averages.
constexpr std::pair<int, int> downSampleBoxes[] = {{1, 2}, {1, 4}, {1, 8}, {2, 1}, {2, 2}, {2, 4}, {2, 8},
                                                   {4, 1}, {4, 2}, {4, 4}, {8, 1}, {8, 2}, {8, 8}};

// The newline at the end lets several be joined: ACROSS with 2 and DOWN with 4 give the two lines
// "#define ACROSS 2" and "#define DOWN 4".
std::string define(std::string const& name, int value = 1) {
    return "#define " + name + ' ' + std::to_string(value) + '\n';
}

} // namespace

std::vector<ShaderSource> builtinShaders() {
    std::vector<ShaderSource> shaders;
    auto const add = [&](std::string name, std::string_view vertex, std::string_view fragment,
                         std::string defines = {}) {
        shaders.push_back({std::move(name), std::string(vertex), std::string(fragment), std::move(defines)});
    };

    add("PolyRenderer", PolyRenderer_vsh, PolyRenderer_fsh);
    add("LineRenderer", LineRenderer_vsh, VertexColor_fsh);
    add("ScreenAlignedParticle", ScreenAlignedParticle_vsh, ScreenAlignedParticle_fsh);
    // The two volume shaders share both sources, and only POINT_LIGHT sets this one apart.
    add("StencilShadowPoint", StencilShadowVolume_vsh, StencilShadowVolume_fsh, define("POINT_LIGHT"));
    add("StencilShadowDirectional", StencilShadowVolume_vsh, StencilShadowVolume_fsh);
    add("StencilShadowFullScreenQuad", StencilShadowFullScreenQuad_vsh, StencilShadowFullScreenQuad_fsh);
    // Shares its fragment source with the line shader, and its vertex source with the next two.
    add("DynObjColor", DynamicObject_vsh, VertexColor_fsh, define("VERTEX_COLOR"));
    add("DynObjTex", DynamicObject_vsh, DynamicObject_fsh);
    add("DynObjTexColor", DynamicObject_vsh, DynamicObject_fsh, define("VERTEX_COLOR"));
    // One shader for each radius, which is fixed by its define: radius 3 gives "Blur_3" with
    // "#define RADIUS 3".
    for (int radius = 1; radius <= largestBlurRadius; ++radius) {
        add("Blur_" + std::to_string(radius), PostProcess_vsh, Blur_fsh, define("RADIUS", radius));
    }
    // The box {2, 4} gives "DownSample_2x4". Sizes that the table lacks, such as 4x8 and 8x4, get
    // no shader here.
    for (auto const& [across, down] : downSampleBoxes) {
        add("DownSample_" + std::to_string(across) + 'x' + std::to_string(down), PostProcess_vsh,
            DownSample_fsh, define("ACROSS", across) + define("DOWN", down));
    }
    add("Bloom", PostProcess_vsh, Bloom_fsh);
    add("FastHUDRenderer", FastHUDRenderer_vsh, FastHUDRenderer_fsh, define("ADDENDS"));
    add("FastHUDRendererMulOnly", FastHUDRenderer_vsh, FastHUDRenderer_fsh);
    // Uses the header's constant, so that this entry and those who ask for the mesh shader agree
    // on the name.
    add(meshShaderName, LitTextured_vsh, LitTextured_fsh);
    return shaders;
}

void registerBuiltinShaders() {
    ShaderManager::instance()->setDescriptionFile("/prog/data/shaderspec.xml");
    // The loop keeps the returned list alive until it ends, so its elements can be moved from.
    for (ShaderSource& source : builtinShaders()) {
        ShaderManager::instance()->registerShader(std::move(source));
    }
}

} // namespace gfx

/*
 * Gives scripts the drawing classes and the functions that make them. Each create function builds
 * its drawing inside lendResultOf, directly or by way of lendNew, so that the manager keeps the
 * new component and the script gets a plain pointer to it. Without a manager nothing is built and
 * the script gets null. The registration at the end ties each function to its class and names the
 * class's base.
 */
#include "game/ap/drawing/AssetDrawing.h"
#include "game/ap/drawing/ComplexDrawing.h"
#include "game/ap/drawing/ParticleDrawing.h"
#include "game/ap/drawing/ScaleFlashDrawing.h"
#include "game/luabind/ApFactory.h"
#include "lua/bind/Namespace.h"

using namespace ap;
using namespace ap::drawing;
using namespace lua::bind;

namespace {

ScaleFlashDrawing* createScaling(char const* movie, char const* appear, char const* disappear,
                                 char const* once, char const* loop) {
    // Checked before anything is built, since the parameters are dereferenced inside the lambda.
    PhysicParam const* const params = requirePhysicsParams();
    if (!params) {
        return nullptr;
    }
    // The lambda may capture by reference, as lendResultOf runs it before returning.
    return lendResultOf([&] {
        return ScaleFlashDrawing::create(movie, {appear, disappear, once, loop}, *params);
    });
}

auto* createScalingZ(char const* movie, float scale, char const* appear, char const* disappear,
                     char const* once, char const* loop, float startZ, float endZ) {
    return lendNew<ScaleFlashDrawing>(movie, scale, SubMovies{appear, disappear, once, loop},
                                      DepthPath{startZ, endZ});
}

auto* createRicochet(IDrawing& source, float depthChange) {
    return lendResultOf([&] { return ScaleFlashDrawing::createForRicochet(source, depthChange); });
}

/// Goes by the class, since the trail tests' drawing has a movie's code too.
void changeDissapearAnimation(IDrawing& drawing, char const* path) {
    // Any other kind of drawing is left alone, without an error.
    if (auto* const movie = dynamic_cast<FlashDrawing*>(&drawing)) {
        movie->changeDissapearAnimation(path);
    }
}

template <class Drawing>
Drawing* createInScene(char const* name, float startZ, float endZ, float startScale, float endScale) {
    // The inner braces hold the depth range, and the two scales follow it.
    return lendResultOf([&] { return Drawing::create(name, {{startZ, endZ}, startScale, endScale}); });
}

auto* createComplex(luax::Object const& table) {
    return lendResultOf(
        [&] { return ComplexDrawing::create(table, Manager::instance()->getLooseComponents()); });
}

} // namespace

void registerApDrawingBindings(lua_State* state) {
    // IDrawing isn't registered as a class here, yet the classes below name it as their base, so
    // its own link to IComponent is declared separately.
    declareBase<IDrawing, IComponent>();
    Namespace space(state, "ap.drawing");

    space.beginClass<ScaleFlashDrawing>("ScaleFlashDrawing")
        .base<FlashDrawing>()
        .function<&createScaling, NilAllowed>("create")
        .function<&createScalingZ, NilAllowed>("createZ")
        .function<&createRicochet>("createForRicochet");

    space.beginClass<FlashDrawing>("FlashDrawing")
        .base<IDrawing>()
        .function<&changeDissapearAnimation, NilAllowed>("changeDissapearAnimation");

    space.beginClass<ParticleDrawing>("ParticleDrawing")
        .base<IDrawing>()
        .function<&createInScene<ParticleDrawing>>("create");

    space.beginClass<AssetDrawing>("AssetDrawing")
        .base<IDrawing>()
        .function<&createInScene<AssetDrawing>>("create");

    space.beginClass<ComplexDrawing>("ComplexDrawing").base<IDrawing>().function<&createComplex>("create");
}

/*
 * Gives scripts the trails in `ap.trail`: two kinds that they create and attach to points, and two
 * test classes that they construct as points themselves. The test classes have a registrar of
 * their own, which opens the same namespace again.
 */
#include "game/ap/trail/DynamicRectTrail.h"
#include "game/ap/trail/TrailTest.h"
#include "game/ap/trail/ZTrail.h"
#include "game/ap/trail/ZTrailTest.h"
#include "game/luabind/AnyVector.h"
#include "game/luabind/ApFactory.h"
#include "lua/bind/Namespace.h"

using namespace ap;
using namespace ap::trail;
using namespace lua::bind;

namespace {

auto* createRectTrail(float scale, char const* texture, gfx::Color const& color, float lifeTime) {
    return lendNew<DynamicRectTrail>(scale, texture, color, lifeTime);
}

auto* createZTrail(float scale, char const* texture, gfx::Color const& color, float fadeStartZ,
                   float fadeEndZ, float lifeTime) {
    return lendNew<ZTrail>(scale, texture, color, fadeStartZ, fadeEndZ, lifeTime);
}

/// Takes any trail, which is what a point's `getTrail` gives, and leaves those of other classes alone.
template <auto Change, class Value>
void changeRectTrail(ITrail& trail, Value const& value) {
    // The code is checked before the cast, since casting another class of trail to
    // `DynamicRectTrail` would be undefined behaviour. A call with a `ZTrail` thus returns without
    // an effect or an error.
    if (trail.getCode() == APT_RECT) {
        (static_cast<DynamicRectTrail&>(trail).*Change)(value);
    }
}

} // namespace

void registerApTrailBindings(lua_State* state) {
    // `ITrail` gets no script class here, only its link to `IComponent`, so that the trails below
    // can name it as their base.
    declareBase<ITrail, IComponent>();
    Namespace space(state, "ap.trail");

    // The change functions are bound with `function`, as their first parameter is an `ITrail` and
    // not this class. Their value type is written out because `Change` alone does not supply it.
    space.beginClass<DynamicRectTrail>("DynamicRectTrail")
        .base<ITrail>()
        .function<&createRectTrail, NilAllowed>("create")
        .function<&changeRectTrail<&DynamicRectTrail::changeLifeTime, float>>("changeLifeTime")
        .function<&changeRectTrail<&DynamicRectTrail::changeScale, float>>("changeScale")
        .function<&changeRectTrail<&DynamicRectTrail::changeColor, gfx::Color>>("changeColor");

    space.beginClass<ZTrail>("ZTrail").base<ITrail>().function<&createZTrail, NilAllowed>("create");
}

void registerApTrailTestBindings(lua_State* state) {
    Namespace space(state, "ap.trail");

    space.beginClass<TrailTest>("TrailTest")
        .base<ActionPoint>()
        .constructor<NilAllowed, float, char const*>()
        .method("addPoint", [](TrailTest& self, AnyVector position) { self.addPoint(position.xy()); });

    space.beginClass<ZTrailTest>("ZTrailTest")
        .base<ActionPoint>()
        .constructor<NilAllowed, float, char const*>()
        .method("addPoint", [](ZTrailTest& self, AnyVector position, float depthFactor, float alpha) {
            // The point is cut to x and y, so depth reaches the trail only through `depthFactor`.
            self.addPoint(position.xy(), depthFactor, alpha);
        });
}

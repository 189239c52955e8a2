/*
 * Gives Lua scripts the namespace `ap`: constants, the point class, the manager that adds and
 * changes points, and conversions between node, screen and UCS coordinates. Members whose C++
 * signature already suits a script are bound directly. Where scripts pass vectors, nil or loose
 * strings, a small function takes the `Manager` as its first parameter, reshapes the arguments and
 * calls the manager's member of the same name. `registerApPointBindings` runs the parts on one
 * `Namespace`, so that their names land side by side.
 */
#include "game/ap/Manager.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/luabind/AnyVector.h"
#include "lua/bind/Namespace.h"

using namespace ap;
using namespace lua::bind;

namespace {

/// Only scripts use them.
enum GameMode { GM_EMPTY, GM_NORMAL, GM_SHURIKEN, GM_LAST };

// The stringised name keeps the script's spelling equal to the C++ one: `AP_CONSTANT(PP_DUMMY)`
// becomes `constant("PP_DUMMY", PP_DUMMY)`. Renaming an enumerator therefore renames it for
// scripts too.
#define AP_CONSTANT(name) constant(#name, name)

// clang-format off
void addConstants(Namespace& space) {
    // These are spelled out because the script names differ from the C++ ones, and the macro would
    // register the text `ComponentKind::Physics` as the name.
    space.constant("PP_PHYSICS_START", ComponentKind::Physics).constant("PTT_TOUCH_START", ComponentKind::Touch)
        .constant("PD_DRAWING_START", ComponentKind::Drawing).constant("PG_GENERATOR_START", ComponentKind::Generator);

    space.AP_CONSTANT(PP_DUMMY).AP_CONSTANT(PP_RADIAL).AP_CONSTANT(PP_TRAIL).AP_CONSTANT(PP_FOLLOW)
        .AP_CONSTANT(PP_SHOOT).AP_CONSTANT(PP_LOOSE).AP_CONSTANT(PP_SHURIKEN_ATTACK).AP_CONSTANT(PP_FIXED)
        .AP_CONSTANT(PP_SLIGHTLY_MOVING).AP_CONSTANT(PP_SHURIKEN_SHOOT).AP_CONSTANT(PP_GATHER)
        .AP_CONSTANT(PP_SHOOT_Z).AP_CONSTANT(PP_LAST);
    space.AP_CONSTANT(PTT_DUMMY).AP_CONSTANT(PTT_SPHERE).AP_CONSTANT(PTT_SPHERE_ERROR).AP_CONSTANT(PTT_CUTTING)
        .AP_CONSTANT(PTT_CUTTING_ERROR).AP_CONSTANT(PTT_LAST);
    space.AP_CONSTANT(PD_FLASH).AP_CONSTANT(PD_SCALE_FLASH).AP_CONSTANT(PD_LAST);
    space.AP_CONSTANT(PG_WAIT).AP_CONSTANT(PG_INSTANT).AP_CONSTANT(PG_LAST);
    space.AP_CONSTANT(PH_DUMMY).AP_CONSTANT(PH_SHOOT_HIT).AP_CONSTANT(PH_LAST);
    space.AP_CONSTANT(APT_DUMMY).AP_CONSTANT(APT_RECT).AP_CONSTANT(APT_ZTRAIL).AP_CONSTANT(APT_LAST);

    space.AP_CONSTANT(PS_ACTIVE).AP_CONSTANT(PS_DEAD).AP_CONSTANT(PS_INACTIVE).AP_CONSTANT(PS_WAIT)
        .AP_CONSTANT(PS_LAST);
    // The values follow the order of the enum above, from 0 for `GM_EMPTY` to 3 for `GM_LAST`, so
    // a new mode belongs before `GM_LAST`.
    space.AP_CONSTANT(GM_EMPTY).AP_CONSTANT(GM_NORMAL).AP_CONSTANT(GM_SHURIKEN).AP_CONSTANT(GM_LAST);
    space.AP_CONSTANT(INVALID_AP_ID);
}
// clang-format on

#undef AP_CONSTANT

// No constructor is bound here, because scripts add points through the manager's `addPoint` and
// get an integer back.
void addPointClass(Namespace& space) {
    space.beginClass<ActionPoint>("ActionPoint")
        .method<&ActionPoint::id>("id")
        .method<&ActionPoint::getState>("getState")
        .method<&ActionPoint::activate>("activate")
        .method<&ActionPoint::deactivate>("deactivate")
        .method<&ActionPoint::getPos>("getPos")
        .method<&ActionPoint::getDistance>("getDistance")
        .method<&ActionPoint::getPhysicType>("getPhysicType")
        .method<&ActionPoint::getWeight>("getWeight")
        .method<&ActionPoint::increaseWeight>("increaseWeight")
        .method<&ActionPoint::getPriority>("getPriority")
        .method<&ActionPoint::setPriority>("setPriority")
        .method<&ActionPoint::forceDelete>("forceDelete")
        .method<&ActionPoint::getPhysics>("getPhysics")
        .method<&ActionPoint::getHit>("getHit")
        .method<&ActionPoint::getDrawing>("getDrawing")
        .method<&ActionPoint::getTrail>("getTrail")
        .method<&ActionPoint::getSound>("getSound");
}

// The position goes on as its three components even when the script gave nil; the manager is not
// told the difference.
int32_t addPoint(Manager& self, int list, gfx::SceneNode* node, AnyVectorOrNil position,
                 ComponentCode physics, ComponentCode touch, ComponentCode generator, ComponentCode hit,
                 char const* touchEvent) {
    return self.addPoint(list, node, position.xyz, physics, touch, generator, hit, touchEvent);
}

/// Scripts pass a last argument that nothing uses.
void setActionPointComponent(Manager& self, ActionPoint& point, ComponentCode code, char const* name,
                             AnyVectorOrNil direction, AnyValue) {
    // The manager takes the direction by pointer, so the flattened copy needs a name and lives
    // until this function returns. Nil becomes a null pointer, which differs from a direction of
    // (0, 0).
    math::Vector2 const flat = direction.xy();
    self.setActionPointComponent(point, code, name, direction.isNil ? nullptr : &flat);
}

void setPointDrawing(Manager& self, ActionPoint& point, ComponentCode code, char const* movie,
                     char const* appear, char const* disappear, char const* once, char const* loop) {
    // The four names have one type, so swapping two of them in the braces would still compile.
    // Their order has to stay appear, disappear, once, loop.
    self.setPointDrawing(point, code, movie, {appear, disappear, once, loop});
}

void setPointTrail(Manager& self, ActionPoint& point, ComponentCode code, char const* texture,
                   float widthScale, gfx::Color const* color) {
    // The colour is a pointer so that its absence can be seen; null is replaced by a
    // value-initialised `gfx::Color`.
    self.setPointTrail(point, code, texture, widthScale, color ? *color : gfx::Color{});
}

void setPointPhysic(Manager& self, ActionPoint& point, ComponentCode code, gfx::SceneNode* node,
                    AnyVectorOrNil position, AnyVectorOrNil direction) {
    // The position keeps its depth while the direction is cut to x and y. Unlike in
    // `setActionPointComponent`, a nil direction is passed on as a vector and not as null.
    self.setPointPhysic(point, code, node, position.xyz, direction.xy());
}

void addManagerClass(Namespace& space) {
    space.beginClass<Manager>("Manager")
        .singleton("instance")
        .method<&addPoint, NilAllowed>("addPoint")
        .method<&Manager::removePoint>("removePoint")
        .method<&Manager::getPoint>("getPoint")
        .method<&Manager::countPoints>("countPoints")
        .method<&Manager::setPhysicsParams>("setPhysicsParams")
        .method<&setActionPointComponent, NilAllowed>("setActionPointComponent")
        .method<&setPointDrawing, NilAllowed>("setPointDrawing")
        .method<&setPointTrail, NilAllowed>("setPointTrail")
        .method<&setPointPhysic, NilAllowed>("setPointPhysic")
        .method<&Manager::setComponentToActionPoint>("setComponentToActionPoint")
        .method<&Manager::registerListener>("registerListener")
        .method<&Manager::unregisterListener>("unregisterListener")
        .method("setPointsActiveZone", [](Manager& self, AnyVector centre, float radius) {
            self.setPointsActiveZone(centre.xy(), radius);
        });
}

} // namespace

// The lambdas fix how many coordinates each conversion uses: points in space keep x, y and z,
// while pixels and UCS points are cut to x and y.
void registerApPointBindings(lua_State* state) {
    Namespace space(state, "ap");
    addPointClass(space);
    addManagerClass(space);
    space
        .function("getPosFromNode",
                  [](gfx::SceneNode& node, AnyVector point) { return getPosFromNode(node, point.xyz); })
        .function("screenToUCS", [](AnyVector pixel) { return screenToUCS(pixel.xy()); })
        .function("transformToUCS",
                  [](AnyVector point, cam::Camera& camera) { return transformToUCS(point.xyz, camera); })
        .function("UCSToScreen", [](AnyVector point) { return UCSToScreen(point.xy()); });
    addConstants(space);
}

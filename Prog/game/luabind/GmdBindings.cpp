/*
 * Publishes drawable primitives, for the screen and for the world, and their manager to Lua under
 * "gmd". Small templates add one group of members each, such as colour or two end points, and a
 * class is put together by passing the templates it needs to with. The create entry of each
 * concrete primitive goes through the create template here, which settles whether the script owns
 * the result.
 */
#include "gfx/tex/Texture.h"
#include "gmd/Manager.h"
#include "gmd/Mark.h"
#include "gmd/ScreenPrimitives.h"
#include "gmd/Text.h"
#include "gmd/WorldPrimitives.h"
#include "lua/bind/Namespace.h"
#include "math/R3d.h"

using namespace lua::bind;

namespace {

/// A primitive is the script's, so that none outlasts the state that made it. The shared dummy is nobody's.
template <class T>
Pushed create(lua_State* state) {
    T* const primitive = T::create();
    // A dummy is pushed as borrowed, so that collecting the Lua value does not destroy an object
    // that others may hold too. A null result fails the first test, so isDummy is not called on
    // it, and it takes the path below.
    if (primitive && primitive->isDummy()) {
        pushBorrowed(state, primitive, classOf<T>());
        return {1};
    }
    // The primitive is handed over together with safeDestroy, the same function that a script can
    // call by itself to release it early.
    return {toScript<&gmd::safeDestroy>(primitive).pushTo(state)};
}

template <class T>
void primitive(Class<T>& members) {
    // safeDestroy is registered as a function and not as a method, so a script passes the
    // primitive as an argument, as in gmd.Circle.safeDestroy(circle).
    members.template base<gmd::Primitive>()
        .template function<&create<T>>("create")
        .template function<&gmd::safeDestroy, NilAllowed>("safeDestroy");
}

template <class T>
void coloredPrimitive(Class<T>& members) {
    // The members of primitive come in here, so a class that uses this template must not list
    // primitive again. Axes has no colour entries and therefore uses primitive directly.
    members.with(primitive<T>)
        .template method<&T::color4f>("color4f")
        .template method<&T::color3f>("color3f");
}

template <class T>
void twoScreenPoints(Class<T>& members) {
    // The lambda picks the overload by its two floats. A plain &T::from would not compile here if
    // T had more than one from.
    members.method("from", [](T& self, float x, float y) { return self.from(x, y); })
        .method("to", [](T& self, float x, float y) { return self.to(x, y); });
}

template <class T>
void twoWorldPoints(Class<T>& members) {
    // World points take three coordinates, which is the difference from twoScreenPoints. A class
    // uses one template or the other, as both register "from" and "to".
    members.method("from", [](T& self, float x, float y, float z) { return self.from(x, y, z); })
        .method("to", [](T& self, float x, float y, float z) { return self.to(x, y, z); });
}

template <class T>
void worldPointAndSize(Class<T>& members) {
    members.method("pos", [](T& self, float x, float y, float z) { return self.pos(x, y, z); })
        .template method<&T::size>("size");
}

void registerScreenPrimitives(Namespace& names) {
    using gmd::Circle, gmd::LineUcs, gmd::Rect, gmd::Text, gmd::TexturedRect;

    names.beginClass<Text>("Text")
        .with(coloredPrimitive<Text>)
        .method<&Text::text, NilAllowed>("text")
        .method<&Text::textw, NilAllowed>("textw")
        .method<&Text::font, NilAllowed>("font")
        .method<&Text::align>("align")
        .method<&Text::rect>("rect")
        .method<&Text::border>("border")
        .method<&Text::scale>("scale")
        .method<&Text::wrap>("wrap")
        .method<&Text::getWidth>("getWidth")
        .method<&Text::getHeight>("getHeight")
        .method<&Text::getRectR3d, NilAllowed>("getRectR3d");

    // A circle lies on the screen, so its pos takes two coordinates and is bound here by hand.
    // worldPointAndSize would ask for a third.
    names.beginClass<Circle>("Circle")
        .with(coloredPrimitive<Circle>)
        .method("pos", [](Circle& self, float x, float y) { return self.pos(x, y); })
        .method<&Circle::size>("size");

    names.beginClass<Rect>("Rect")
        .with(coloredPrimitive<Rect>)
        .with(twoScreenPoints<Rect>)
        .method<&Rect::rect>("rect")
        .method<&Rect::solid>("solid");

    names.beginClass<LineUcs>("LineUcs").with(coloredPrimitive<LineUcs>).with(twoScreenPoints<LineUcs>);

    names.beginClass<TexturedRect>("TexturedRect")
        .with(coloredPrimitive<TexturedRect>)
        .with(twoScreenPoints<TexturedRect>)
        .method<&TexturedRect::rect>("rect")
        .method<&TexturedRect::texture, NilAllowed>("texture");
}

void registerWorldPrimitives(Namespace& names) {
    using gmd::Axes, gmd::Box, gmd::Cylinder, gmd::Line3d, gmd::Mark, gmd::Sphere;

    names.beginClass<Sphere>("Sphere").with(coloredPrimitive<Sphere>).with(worldPointAndSize<Sphere>);
    names.beginClass<Box>("Box").with(coloredPrimitive<Box>).with(twoWorldPoints<Box>);
    names.beginClass<Line3d>("Line3d").with(coloredPrimitive<Line3d>).with(twoWorldPoints<Line3d>);

    names.beginClass<Cylinder>("Cylinder")
        .with(coloredPrimitive<Cylinder>)
        .with(worldPointAndSize<Cylinder>)
        .method<&Cylinder::height>("height");

    names.beginClass<Mark>("Mark")
        .with(coloredPrimitive<Mark>)
        .with(worldPointAndSize<Mark>)
        .method<&Mark::text, NilAllowed>("text")
        .method<&Mark::font, NilAllowed>("font")
        .method<&Mark::scale>("scale");

    names.beginClass<Axes>("Axes").with(primitive<Axes>).destructible().method<&Axes::transform>("transform");
}

} // namespace

void registerGmdBindings(lua_State* state) {
    using gmd::Manager;

    Namespace names(state, "gmd");
    // Both helpers fill the same Namespace object, so their classes land beside Primitive and
    // Manager in "gmd".
    registerScreenPrimitives(names);
    registerWorldPrimitives(names);

    // The concrete classes above have already named Primitive as their base, so this order relies
    // on base accepting a class that is registered only later.
    names.beginClass<gmd::Primitive>("Primitive")
        .method<&gmd::Primitive::isDummy>("isDummy")
        .function<&gmd::safeDestroy, NilAllowed>("safeDestroy");

    names.beginClass<gmd::PrimitiveLive>("PrimitiveLive").method<&gmd::PrimitiveLive::lifetime>("lifetime");

    names.beginClass<Manager>("Manager")
        .function<&Manager::instance>("instance")
        .method<&Manager::add>("add")
        .method<&Manager::rem>("rem")
        .method<&Manager::has>("has")
        .method<&Manager::addRenderSet, NilAllowed>("addRenderSet")
        .method<&Manager::remRenderSet, NilAllowed>("remRenderSet")
        .method<&Manager::isRenderSet, NilAllowed>("isRenderSet")
        .method<&Manager::put, NilAllowed>("put");
}

/*
 * Publishes vectors, a random generator, a matrix and a few vector helpers to Lua. The types go
 * into "math", the free helpers into "lua_math_helper", and an embedded Lua chunk runs last, when
 * both are filled. The rectangle has an entry point of its own.
 */
#include "embedded/MathHelpers.lua.h"
#include "lua/bind/Namespace.h"
#include "lua/system/Instance.h"
#include "math/Matrix.h"
#include "math/R3d.h"
#include "math/RandGen.h"
#include "math/Vector.h"

using namespace lua::bind;
using namespace math;

namespace {

void registerVectors(Namespace& math) {
    math.beginClass<Vector2>("Vector2") //
        .constructor<>()
        .field<&Vector2::x>("x")
        .field<&Vector2::y>("y");
    math.beginClass<Vector3>("Vector3")
        .constructor<>()
        .field<&Vector3::x>("x")
        .field<&Vector3::y>("y")
        .field<&Vector3::z>("z");
    math.beginClass<Vector4>("Vector4")
        .constructor<>()
        .field<&Vector4::x>("x")
        .field<&Vector4::y>("y")
        .field<&Vector4::z>("z")
        .field<&Vector4::w>("w");
}

/// Scripts give the bounds as signed integers.
uint32_t getUInt32InRange(RandGen& self, int min, int max) {
    // Only the result becomes unsigned, so a negative one wraps round: -1 turns into 4294967295.
    return static_cast<uint32_t>(self.getIntInRange(min, max));
}

void registerRandGen(Namespace& math) {
    math.beginClass<RandGen>("RandGen")
        .constructor<>()
        .method<&RandGen::getInt>("getInt")
        .method<&RandGen::getIntInRange>("getIntInRange")
        .method<&RandGen::getFloat>("getFloat")
        .method<&RandGen::getFloatInRange>("getFloatInRange")
        .method<&RandGen::getUInt32>("getUInt32")
        .method<&getUInt32InRange>("getUInt32InRange")
        .method("reset", [](RandGen& self, int seed) { self.reset(static_cast<uint32_t>(seed)); });
}

void registerHelpers(lua_State* state) {
    // A Lua name stands for one instance of a template, so the vector size is part of the name.
    Namespace(state, "lua_math_helper")
        .function<&distance<Vector2>>("distance2")
        .function<&distance<Vector3>>("distance3")
        .function<&normalized<Vector2>>("normalize2")
        .function<&reflect<Vector2>>("reflect2");
    // The chunk runs on lua_instance and not on the state argument, so lua_instance must be set
    // before this call and must stand for the same state. The leading = makes Lua show the chunk
    // name as it is in error messages.
    lua::system::lua_instance->runChunk(embedded::MathHelpers_lua, "=MathHelpers.lua");
}

} // namespace

void registerRectBindings(lua_State* state) {
    // No path is given, so scripts use r3dRECT without a prefix.
    Namespace(state)
        .beginClass<r3dRECT>("r3dRECT")
        .constructor<>()
        .field<&r3dRECT::x1>("x1")
        .field<&r3dRECT::y1>("y1")
        .field<&r3dRECT::x2>("x2")
        .field<&r3dRECT::y2>("y2");
}

void registerMathBindings(lua_State* state) {
    Namespace math(state, "math");
    registerVectors(math);
    registerRandGen(math);
    // Scripts can create a Matrix43 and pass it on, but no fields or methods are bound here.
    math.beginClass<Matrix43>("Matrix43").constructor<>();
    registerHelpers(state);
}

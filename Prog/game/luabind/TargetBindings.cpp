#include "game/luabind/AnyVector.h"
#include "game/target/Target.h"
#include "gfx/SceneNode.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

namespace {

using target::Target;

/// A parameter that takes a matrix, or a scene node for its world matrix.
struct Transform {
    static Transform readFrom(Arguments& arguments, int position) {
        int const index = arguments.indexOf(position);
        if (auto const* const node = toObject<gfx::SceneNode>(arguments.state(), index)) {
            return {&node->getWorldMatrix(), index};
        }
        return {HandleOf<math::Matrix43>::readFrom(arguments, position).object, index};
    }

    math::Matrix43 const* matrix;
    int index;
};

/// A parameter that takes a `luax.Object`, nil or nothing. Any other value is kept as the empty object.
struct Callback {
    static Callback readFrom(Arguments& arguments, int position) {
        int const index = arguments.indexOf(position);
        // Without an argument, self stands in its place.
        if (index == 1 || lua_isnoneornil(arguments.state(), index)) {
            return {};
        }
        auto const* const wrapped = toObject<luax::Object>(arguments.state(), index);
        return {wrapped ? *wrapped : luax::Object()};
    }

    std::optional<luax::Object> value;
};

void addArea(Target& self, Transform transform, AnyVector centre, float radius, float lineLength,
             char const* text, lua_State* state) {
    self.addArea(*transform.matrix, centre.xyz, radius, lineLength, text,
                 luax::Object(state, transform.index));
}

void detectHit(Target& self, Callback callback) {
    self.detectHit(callback.value ? &*callback.value : nullptr);
}

} // namespace

void registerTargetBindings(lua_State* state) {
    Namespace(state, "target")
        .beginClass<Target>("Target")
        .constructor<>()
        .method<&addArea, NilAllowed>("addArea")
        .method<&Target::clearAll>("clearAll")
        .method<&detectHit>("detectHit")
        .method<&Target::debugDraw>("debugDraw")
        .method<&Target::getAreaCenter>("getAreaCenter");
}

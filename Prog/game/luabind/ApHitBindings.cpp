/*
 * Shows scripts the hit interface as a component with one method to call.
 */
#include "game/ap/hit/IHit.h"
#include "lua/bind/Namespace.h"

void registerApHitBindings(lua_State* state) {
    lua::bind::Namespace(state, "ap.hit")
        .beginClass<ap::hit::IHit>("IHit")
        .base<ap::IComponent>()
        .method<&ap::hit::IHit::willHit>("willHit");
}

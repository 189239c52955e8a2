/*
 * Gives scripts the touch components of action points. The interface `ITouch` goes into `ap`, and
 * the two sphere classes, each with a `create` function, go into `ap.touch`.
 */
#include "game/ap/touch/SphereTouchTail.h"
#include "game/luabind/ApFactory.h"
#include "lua/bind/Namespace.h"

using namespace ap;
using namespace lua::bind;

namespace {

// One template serves both classes, so each has to accept a code, a radius and an event name in
// this order. The binding picks the class, as in `&create<touch::SphereTouch>`.
template <class Touch>
Touch* create(ComponentCode code, float radius, char const* eventName) {
    return lendNew<Touch>(code, radius, eventName);
}

} // namespace

void registerApTouchBindings(lua_State* state) {
    Namespace(state, "ap")
        .beginClass<ITouch>("ITouch")
        .base<IComponent>()
        .method<&ITouch::canHit>("canHit")
        .method<&ITouch::touchTest>("touchTest")
        .method<&ITouch::getPrevTouch>("getPrevTouch")
        .method<&ITouch::getCurTouch>("getCurTouch")
        .method<&ITouch::isTouchUp>("isTouchUp")
        .method<&ITouch::getLastUpdateCount>("getLastUpdateCount");

    Namespace space(state, "ap.touch");

    space.beginClass<touch::SphereTouch>("SphereTouch")
        .base<ITouch>()
        .function<&create<touch::SphereTouch>, NilAllowed>("create");

    space.beginClass<touch::SphereTouchTail>("SphereTouchTail")
        .base<touch::SphereTouch>()
        .function<&create<touch::SphereTouchTail>, NilAllowed>("create");
}

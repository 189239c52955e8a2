/*
 * Brings whichever vector class a script passed to three components. Vector2 and Vector4 are tried
 * quietly first; the Vector3 step comes last because it is the one that refuses other values and
 * decides about nil.
 */
#include "game/luabind/AnyVector.h"

namespace lua::bind {

std::optional<math::Vector3> AnyVector::read(Arguments& arguments, int position, bool mayBeNil) {
    int const index = arguments.indexOf(position);
    if (auto const* const flat = toObject<math::Vector2>(arguments.state(), index)) {
        return math::Vector3(flat->x, flat->y, 0);
    }
    if (auto const* const full = toObject<math::Vector4>(arguments.state(), index)) {
        return math::xyz(*full);
    }
    auto const* const vector =
        static_cast<math::Vector3*>(arguments.object(position, classOf<math::Vector3>(), mayBeNil));
    return vector ? std::optional(*vector) : std::nullopt;
}

} // namespace lua::bind

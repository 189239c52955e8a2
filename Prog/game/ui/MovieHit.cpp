#include "game/ui/MovieHit.h"

#include "swf/Charaster.h"
#include "swf/FlashManager.h"

#include <cstring>

namespace ui {
namespace {

/// The edges of a shape's triangles can't be hit, so the pixel's diagonal neighbours are tried in its place.
constexpr math::Vector2 probes[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};

} // namespace

MovieHit MovieHit::at(math::Vector2 const& pixel) {
    for (math::Vector2 const& probe : probes) {
        swf::FlashInstance* instance = nullptr;
        swf::Charaster* const character =
            swf::FlashManager::pick(pixel.x + probe.x, pixel.y + probe.y, &instance);
        if (instance && character) {
            return {instance, character};
        }
    }
    return {};
}

bool MovieHit::matches(swf::FlashInstance const* wanted, char const* namePart) const {
    return *this && instance.get() == wanted && namePart && character->name &&
           std::strstr(character->name, namePart);
}

} // namespace ui

/*
 * Keeps one `Lighting` for each GL context, made on first call.
 */
#include "gfx/light/Lighting.h"

#include "gfx/ios/oes20.h"

namespace gfx::light {

Lighting& Lighting::current() {
    static ios::oes20::PerContext<Lighting> lighting;
    return *lighting;
}

} // namespace gfx::light

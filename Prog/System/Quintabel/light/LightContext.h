#pragma once

#include "cstl/VectorFixArray.h"
#include "gfx/light/LightSource.h"
#include "gfx/light/Lighting.h"
#include "gfx/tools/Finder.h"

namespace cam {
class Camera;
}

namespace light {

/// The lights of one scene. It doesn't own them: remove an asset's lights before it is freed. UI thread.
class LightContext {
public:
    using Lights = gfx::tools::NameFinder<gfx::light::LightSource>;

    static constexpr uint32_t capacity = gfx::light::Lighting::maxLights;

    /// Adds those of an asset's lights that aren't here yet; or, with an error logged, none when they don't
    /// all fit. Both take null for an asset without lights.
    bool addLights(Lights const* lights);
    void removeLights(Lights const* lights);

    uint32_t size() const { return _lights.size(); }

    /// Lights what is drawn next with this camera. Without any light, surfaces show their own colours.
    void apply(cam::Camera const* camera) const;

private:
    cstl::VectorFixArray<gfx::light::LightSource const*, capacity> _lights;
};

} // namespace light

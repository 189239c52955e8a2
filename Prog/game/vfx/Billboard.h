#pragma once

#include "game/vfx/Effect.h"
#include "gfx/Color.h"
#include "gfx/Material.h"

namespace vfx {

/// A textured quad in the world that faces the camera. It is drawn after the scene and the movies, until
/// `destroy`.
class Billboard final : public Effect, public cstl::HandleTarget<Billboard> {
public:
    /// `textureName` is that of the texture's file; null, with an error logged, when it can't be loaded.
    /// `depthOffset` moves the quad towards the camera.
    static Billboard* create(char const* textureName, math::Vector3 const& position, float width,
                             float height, bool isAdditive, gfx::Color const& colour, float depthOffset);

    void render(cam::Camera* camera);

private:
    struct Look {
        math::Vector3 position;
        float width;
        float height;
        gfx::Argb colour;
        float depthOffset;
    };

    Billboard(Look const& look, datamng::ExtPointerData const& texture, bool isAdditive);
    ~Billboard() override;

    Look _look;
    std::unique_ptr<gfx::Material> _material;
    int _transformIndex;
};

} // namespace vfx

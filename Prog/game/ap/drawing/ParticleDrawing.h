#pragma once

#include "cstl/WeakHandle.h"
#include "game/ap/drawing/SceneDrawing.h"

namespace vfx {
class Particle;
}

namespace ap::drawing {

/// A particle effect, which plays from its first place on. When the point disappears, it dies at once and
/// leaves the last particles to live out their time.
class ParticleDrawing final : public SceneDrawing {
public:
    /// Null when no emitter's name starts with the prefix.
    static ComponentPtr<ParticleDrawing> create(char const* prefix, Placement const& placement);

    /// Takes the effect over.
    ParticleDrawing(vfx::Particle& particle, Placement const& placement);
    ~ParticleDrawing() override { leaveScene(); }

    void appear() override;
    void disappear() override;
    void render() override;
    void leaveScene() override;
    /// 0 unless the point is active.
    float getSize() const override;

private:
    /// Null after `disappear`.
    cstl::WeakPtr<vfx::Particle> _particle;
    bool _isPlaced = false;
    /// Of the largest particle, in world units.
    float _size;
};

} // namespace ap::drawing

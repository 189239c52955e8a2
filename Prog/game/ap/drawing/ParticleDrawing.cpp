/*
 * Shows a particle effect at the point and starts it only once it has a place. `render` places it
 * and sets `_isPlaced`, after which `appear` may play it too. `disappear` and `leaveScene` both
 * give the effect up and null `_particle`, which turns later calls into no-ops, apart from the
 * report of the end.
 */
#include "game/ap/drawing/ParticleDrawing.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/cam/GameCamera.h"
#include "game/vfx/Particle.h"

namespace ap::drawing {
namespace {

/// Turns the diagonal of a square into its side.
constexpr float sidePerDiagonal = 0.70710677f;

} // namespace

ComponentPtr<ParticleDrawing> ParticleDrawing::create(char const* prefix, Placement const& placement) {
    vfx::Particle* const particle = vfx::Particle::create(prefix);
    if (!particle) {
        return nullptr;
    }
    auto drawing = makeComponent<ParticleDrawing>(*particle, placement);
    // No drawing took the effect over, so it has to be destroyed here.
    if (!drawing) {
        particle->destroy();
    }
    return drawing;
}

ParticleDrawing::ParticleDrawing(vfx::Particle& particle, Placement const& placement)
    : SceneDrawing(placement), _particle(&particle), _size(particle.getMaxParticleSize()) {
    // A new effect runs already.
    particle.stop();
}

void ParticleDrawing::appear() {
    // Before the first `render` the effect has no position yet, so the start is left to that call.
    if (_particle && _isPlaced) {
        _particle->play();
    }
}

void ParticleDrawing::disappear() {
    if (_particle) {
        // The effect is let go to fade by itself, so the pointer must not be used again.
        _particle->stopAndForget();
        _particle = nullptr;
    }
    // Also the second time, or a point that is deactivated twice would stay in its list for ever.
    _reportFinished();
}

void ParticleDrawing::render() {
    if (_particle) {
        _place(_particle->getRoot(), Facing::Back);
        if (!std::exchange(_isPlaced, true)) {
            _particle->play();
        }
    }
}

void ParticleDrawing::leaveScene() {
    if (_particle) {
        // Unlike `disappear`, this ends the effect at once and reports nothing.
        _particle->destroy();
        _particle = nullptr;
    }
}

float ParticleDrawing::getSize() const {
    // Without an active point the size is 0, and so is what is measured by it.
    if (!_point || _point->getState() != PS_ACTIVE) {
        return 0;
    }
    DepthPath const& path = _placement.path;
    bool const fliesInDepth = _point->getPhysicType() == PP_SHOOT_Z;
    // Only a shot that flies into depth changes its size on the way.
    float const depthFactor = fliesInDepth ? path.scaleAt(path.currentDepth(_point->getFlightPath())) : 1;

    math::Vector2 const viewport = viewportSize();
    // Measures one unit at the path's starting depth in pixels. A corner at (100, 100) has length
    // 141.4, which makes a side of 100; an effect of size 2 at depth factor 0.5 then measures 100
    // pixels.
    math::Vector3 const unitCorner = projectFromView(*cam::GameCamera::instance()->getCamera(),
                                                     {1, 1, path.startZ}, viewport.x, viewport.y);
    return _size * math::length(unitCorner) * sidePerDiagonal * depthFactor;
}

} // namespace ap::drawing

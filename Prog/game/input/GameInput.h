#pragma once

#include "cstl/Singleton.h"
#include "cstl/VectorFixArray.h"
#include "datamng/ExtPtr.h"
#include "game/input/FingerTrail.h"

namespace gfx::tex {
class Texture;
}

namespace input {

/// The game's view of the touch device: it answers the scripts' questions about fingers, and draws a trail
/// for each of the first five. Positions are unit screen coordinates. UI thread only.
class GameInput : public cstl::Singleton<GameInput> {
public:
    static constexpr uint32_t trailCount = 5;

    ~GameInput();

    void update(float dt);

    /// Makes the trails anew. The width is a fraction of the viewport's height. A texture that doesn't load
    /// is logged, and leaves the trails as they are.
    void setTrail(float widthFactor, char const* textureName, gfx::Color const& color);
    /// The same for the trails that exist, which keep their points.
    void updateTrail(float widthFactor, char const* textureName, gfx::Color const& color);
    /// Off at first. Trails that are off neither grow nor age, and are still drawn.
    void enableTrail(bool enabled) { _isEnabled = enabled; }

    // These go to every `FingerTrail`.
    void lockTrail() { _forEachTrail(&FingerTrail::lock); }
    void unlockTrail() { _forEachTrail(&FingerTrail::unlock); }
    void enableAlphaDying() { _forEachTrail(&FingerTrail::enableAlphaDying); }
    void fastDieTrail() { _forEachTrail(&FingerTrail::fastDie); }

    /// `FingerTrail::getLength` of the trail that follows this touch, or followed it until it lifted; or 0.
    float getTouchLength(int touchId) const;
    /// The greatest of those of the listed touches.
    float getCurrentMaxTrailLength() const;

    /// Whether a finger is down, and where the first one is; (0, 0) without one.
    bool isTouchPressed() const;
    math::Vector2 getTouchPos() const;
    /// The same for a finger that came down in this frame, even if it has left again.
    bool isTouchFront() const;
    math::Vector2 getTouchFrontPos() const;

private:
    void trailRender(cam::Camera*) { _forEachTrail(&FingerTrail::render); }

    void _forEachTrail(void (FingerTrail::*operation)());
    bool _loadTexture(char const* name);
    void _removeTrails();

    /// None or all. Each follows the touch that has its place in the device's table.
    cstl::VectorFixArray<std::unique_ptr<FingerTrail>, trailCount> _trails;
    bool _isEnabled = false;
    datamng::ExtPtr<gfx::tex::Texture> _texture;
};

} // namespace input

#pragma once

#include "cstl/BidirectionalList.h"
#include "game/inp/TouchDevice.h"
#include "game/input/Ribbon.h"

namespace input {

/// The band of light that follows one finger. Its points age, and it shrinks from its oldest end. UI thread
/// only.
class FingerTrail {
public:
    using Touch = inp::TouchDevice::TouchRecord;

    /// The width is a fraction of the viewport's height.
    FingerTrail(float widthFactor, datamng::ExtPointerData const& texture, gfx::Argb color);

    void setWidthAndColor(float widthFactor, gfx::Argb color);
    void setTexture(datamng::ExtPointerData const& texture) { _ribbon.setTexture(texture); }

    /// Adds the place where the finger is. Another finger than the last starts the trail afresh.
    void addPoint(Touch const& touch);
    void update(float dt);
    void render();

    /// While it is locked, the fainter part of the trail doesn't age.
    void lock() { _isLocked = true; }
    void unlock() { _isLocked = false; }
    /// Fades the whole trail out in a second. Its colour stays transparent until it is set again.
    void enableAlphaDying();
    /// Lets all points run out within a few frames.
    void fastDie();

    /// Of the newest part, up to the first turn of more than 30 degrees; in widths of the viewport.
    float getLength() const;

    inp::Finger getFinger() const { return _finger; }
    /// Of that finger. It means nothing before the first.
    uint32_t getTouchId() const { return _touchId; }
    gfx::Argb getColor() const { return _color; }
    uint32_t getPointCount() const { return _points.size(); }
    Ribbon const& getRibbon() const { return _ribbon; }

private:
    struct Point {
        /// In pixels.
        math::Vector2 position;
        /// The seconds that it has left.
        float life;
        /// From 1 at the newest point to 0 at the oldest. It is the texture's u.
        float alpha;
    };

    using Points = cstl::BidirectionalList<Point>;

    void _fade(float dt);
    void _age(float dt);
    void _dropExpiredPoints();
    /// Drops the expired points of a finger that rests, which lie in front of those that the lock keeps. The
    /// trail looks the same without them.
    void _thinRestingPoints();
    float _pathLength() const;
    /// The first older point that is far enough from this one to be drawn; or the end.
    Points::Iterator _nextDistantPoint(Points::Iterator from);
    void _layOut(Ribbon::Strip& strip, Points::Iterator second);

    /// The newest first.
    Points _points;
    Ribbon _ribbon;
    /// In pixels.
    float _halfWidth = 0;
    gfx::Argb _color = 0;
    inp::Finger _finger = inp::noFinger;
    uint32_t _touchId = UINT32_MAX;
    bool _isLocked = false;
    bool _isFading = false;
    /// In steps of the alpha byte a second.
    float _fadeRate = 0;
};

} // namespace input

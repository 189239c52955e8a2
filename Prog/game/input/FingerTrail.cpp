/*
 * Keeps the recent places of a finger as a list of ageing points and lays them out as a textured
 * ribbon. `addPoint()` puts new ones at the front, `update()` either fades the colour or ages the
 * points and drops expired ones, and `render()` picks out those that lie far enough apart. A
 * point's alpha depends on its share of the whole path, so the path is measured before the points
 * are aged.
 */
#include "game/input/FingerTrail.h"

#include "game/ap/screen/ScreenCoordinates.h"

#include <optional>

namespace input {
namespace {

constexpr float pointLife = 0.5f;
constexpr float fastDieLife = 0.05f;
/// A locked trail keeps the points whose alpha has fallen to this.
constexpr float lockedAlpha = 0.5f;
/// The least distance between drawn points, in half widths.
constexpr float jointSpacing = 0.8f;
// The cosine of 30 degrees.
constexpr float straightCosine = 0.8660254f;

constexpr int alphaShift = 24;
constexpr gfx::Argb rgbMask = 0x00FFFFFF;

} // namespace

FingerTrail::FingerTrail(float widthFactor, datamng::ExtPointerData const& texture, gfx::Argb color)
    : _ribbon(texture) {
    setWidthAndColor(widthFactor, color);
}

void FingerTrail::setWidthAndColor(float widthFactor, gfx::Argb color) {
    _halfWidth = ap::viewportSize().y * widthFactor * 0.5f;
    _color = color;
}

void FingerTrail::addPoint(Touch const& touch) {
    if (touch.finger != _finger) {
        _points.clear();
        _finger = touch.finger;
        _touchId = touch.id;
        _isFading = false;
    }
    _points.push_front({ap::UCSToScreen(touch.position()), pointLife, 1});
}

void FingerTrail::enableAlphaDying() {
    _isFading = true;
    // Fixed here because `_fade()` lowers the alpha in `_color` itself: 200 goes down by 200 a
    // second, which is 20 in a frame of 0.1 s.
    _fadeRate = static_cast<float>(_color >> alphaShift);
}

void FingerTrail::fastDie() {
    for (Point& point : _points) {
        point.life = std::min(point.life, fastDieLife);
    }
}

void FingerTrail::update(float dt) {
    if (_isFading) {
        _fade(dt);
    } else if (!_points.empty()) {
        // `_age()` reads the front point, hence the check for an empty list.
        // `_dropExpiredPoints()` leaves at least one for `_thinRestingPoints()` to start from.
        _age(dt);
        _dropExpiredPoints();
        if (_isLocked) {
            _thinRestingPoints();
        }
    }
}

void FingerTrail::_fade(float dt) {
    gfx::Argb const alpha =
        cstl::saturate<uint8_t>(static_cast<float>(_color >> alphaShift) - _fadeRate * dt);
    _color = (_color & rgbMask) | alpha << alphaShift;
    if (alpha == 0) {
        _points.clear();
        _isFading = false;
    }
}

float FingerTrail::_pathLength() const {
    float length = 0;
    math::Vector2 previous = _points.front().position;
    for (Point const& point : _points) {
        length += math::distance(std::exchange(previous, point.position), point.position);
    }
    return length;
}

void FingerTrail::_age(float dt) {
    float const length = _pathLength();
    float travelled = 0;
    math::Vector2 previous = _points.front().position;
    for (Point& point : _points) {
        travelled += math::distance(std::exchange(previous, point.position), point.position);
        if (!_isLocked || point.alpha > lockedAlpha) {
            // For points 0, 30 and 100 pixels along the path this is 1, 0.7 and 0, which makes
            // alpha 1, 0.49 and 0. A path without length gives 1 throughout, to avoid dividing by
            // 0.
            float const remaining = length > 0 ? (length - travelled) / length : 1;
            point.life -= dt;
            point.alpha = remaining * remaining;
        }
    }
}

void FingerTrail::_dropExpiredPoints() {
    uint32_t expiredAtEnd = 0;
    for (Point const& point : _points) {
        // Counts only the unbroken run at the old end, as a living point resets it: lives of 0.3,
        // -0.1, 0.2, -0.1 and -0.2 give 2, so one point is dropped.
        expiredAtEnd = point.life < 0 ? expiredAtEnd + 1 : 0;
    }
    // One stays, for the last living point to be drawn to.
    for (; expiredAtEnd > 1; --expiredAtEnd) {
        _points.pop_back();
    }
}

void FingerTrail::_thinRestingPoints() {
    Points::Iterator newer = _points.begin();
    for (Points::Iterator point = std::next(newer); point != _points.end();) {
        Points::Iterator const older = std::next(point);
        // Only the middle one of three points in the same place may go. `newer` stays put after an
        // erasure, so a rest whose points have expired shrinks to its first and last, and the path
        // keeps its length.
        bool const isBetweenEquals = older != _points.end() && newer->position == point->position &&
                                     older->position == point->position;
        if (isBetweenEquals && point->life < 0) {
            point = _points.erase(point);
        } else {
            newer = point++;
        }
    }
}

float FingerTrail::getLength() const {
    if (_points.size() < 2) {
        return 0;
    }
    float length = 0;
    std::optional<math::Vector2> heading;
    auto newer = _points.begin();
    for (auto older = std::next(newer); older != _points.end(); newer = older++) {
        math::Vector2 const segment = older->position - newer->position;
        math::Vector2 const direction = math::normalized(segment);
        // Compares neighbouring segments, as `heading` moves along: a curve that bends by 20
        // degrees at each point is counted whole.
        if (heading && math::dot(*heading, direction) < straightCosine) {
            break;
        }
        length += math::length(segment);
        heading = direction;
    }
    return length / ap::viewportSize().x;
}

FingerTrail::Points::Iterator FingerTrail::_nextDistantPoint(Points::Iterator from) {
    if (from == _points.end()) {
        return from;
    }
    // The distance is straight, not along the path: a half width of 10 asks for 8 pixels.
    return std::find_if(std::next(from), _points.end(), [&](Point const& point) {
        return math::distance(point.position, from->position) >= jointSpacing * _halfWidth;
    });
}

void FingerTrail::render() {
    Points::Iterator const second = _nextDistantPoint(_points.begin());
    if (second == _points.end()) {
        return;
    }
    // The strip lives only in this block, so it is destroyed before the ribbon is drawn.
    if (Ribbon::Strip strip{_ribbon}) {
        _layOut(strip, second);
    }
    _ribbon.draw();
}

void FingerTrail::_layOut(Ribbon::Strip& strip, Points::Iterator second) {
    auto const jointAt = [this](Point const& point, float u) {
        return Ribbon::Joint{point.position, _halfWidth, u, _color};
    };
    strip.addHead(jointAt(_points.front(), 1), second->position);

    Points::Iterator current = second;
    while (strip.hasRoomForJoint()) {
        // Measured from the point after this one, which is thus never drawn itself.
        Points::Iterator const next = _nextDistantPoint(std::next(current));
        // When nothing far enough away is left, the ribbon runs on to the oldest point in place of
        // `current`.
        if (next == _points.end()) {
            strip.addTail(jointAt(_points.back(), 0));
            return;
        }
        strip.addJoint(jointAt(*current, current->alpha), next->position);
        current = next;
    }
    // There is no room for more joints, so the ribbon ends at the last point chosen, with u at 0
    // even if older points follow.
    strip.addTail(jointAt(*current, 0));
}

} // namespace input

/*
 * Keeps the joints newest first and draws a ribbon through those that lie far enough apart, the
 * anchors. Updates age the joints and add new ones at the front; `render` walks from the head to
 * the tail, lets the derived class shape each anchor, and erases expired joints after the strip
 * has used them.
 */
#include "game/ap/trail/RibbonTrail.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/textures/TextureStore.h"

namespace ap::trail {
namespace {

/// How long, in seconds, an expired joint waits to be drawn.
constexpr float maxOverdue = 1;

} // namespace

RibbonTrail::RibbonTrail(float scale, char const* texture, gfx::Color const& color, float lifeTime)
    : _ribbon(loadTexture(texture)), _scale(scale), _color(color.toArgb()), _lifeTime(lifeTime) {}

void RibbonTrail::_ageJoints(float dt) {
    constexpr float expired = -1;
    for (Joint& joint : _joints) {
        joint.time -= dt;
        // With a life time of 2, a joint with 0.5 seconds left gets 0.25. Below 0 it counts as
        // expired, and a life time of 0 or less expires all joints at once instead of dividing by
        // it.
        joint.alpha = _lifeTime > 0 ? joint.time / _lifeTime : expired;
    }
    // Expired joints are normally erased in `render`. This bounds the list while the point isn't
    // drawn.
    while (!_joints.empty() && _joints.back().time < -maxOverdue) {
        _joints.pop_back();
    }
}

void RibbonTrail::_addNewestJoint(math::Vector2 const& position, float width) {
    _joints.push_front({position, _lifeTime, 1, width});
}

void RibbonTrail::render() {
    if (_point->getState() != PS_ACTIVE) {
        return;
    }
    Anchoring const anchoring = _anchoring();
    Iterator const second = _findAnchor(_joints.begin(), anchoring.spacing);
    // The head needs a second anchor to be aligned with, so nothing is drawn until the point has
    // moved by one spacing.
    if (second == _joints.end()) {
        return;
    }
    if (input::Ribbon::Strip strip{_ribbon}) {
        strip.addHead(_shape(_joints.front(), false), second->pos);
        Iterator expired = _addBody(strip, second, anchoring);
        while (expired != _joints.end()) {
            expired = _joints.erase(expired);
        }
    }
    _ribbon.draw();
}

// Distance is measured straight from `from`, not along the path. The end is accepted, since
// callers pass the joint after an anchor, which may not exist.
RibbonTrail::Iterator RibbonTrail::_findAnchor(Iterator from, float spacing) {
    if (from == _joints.end()) {
        return from;
    }
    return std::find_if(std::next(from), _joints.end(),
                        [&](Joint const& joint) { return math::distance(joint.pos, from->pos) >= spacing; });
}

RibbonTrail::Iterator RibbonTrail::_addBody(input::Ribbon::Strip& strip, Iterator anchor,
                                            Anchoring const& anchoring) {
    auto const hasExpired = [](Joint const& joint) { return joint.alpha < 0; };

    // The third anchor lies one spacing from the second itself or from the joint after it,
    // depending on the flag. Later anchors are measured in the second way.
    Iterator next =
        _findAnchor(anchoring.measuresThirdFromSecond ? anchor : std::next(anchor), anchoring.spacing);
    while (next != _joints.end() && !hasExpired(*next) && strip.hasRoomForJoint()) {
        strip.addJoint(_shape(*anchor, false), next->pos);
        anchor = next;
        next = _findAnchor(std::next(anchor), anchoring.spacing);
    }
    // The last anchor has not been added when the loop ends. It becomes the tail, unless the next
    // one has expired; then that one is the tail instead.
    bool const endsExpired = next != _joints.end() && hasExpired(*next);
    strip.addTail(_shape(endsExpired ? *next : *anchor, true));
    // A strip that ran out of room has not met its expired joints yet.
    return std::find_if(next, _joints.end(), hasExpired);
}

} // namespace ap::trail

// What the manager does in every frame.

#include "game/ap/Manager.h"
#include "game/ap/PhysicParam.h"
#include "game/target/Target.h"

namespace ap {
namespace {

struct DraggedPoint {
    ActionPoint* point;
    math::Vector2 positionUcs;
};

bool isDragged(ActionPoint const& point) {
    return point.getPhysicType() == PP_FOLLOW;
}

} // namespace

void Manager::update(float dt) {
    for (PointList& points : _lists) {
        points.update(dt);
    }
    _readTouches();
    processTouches();
    _detectPointsFusion();
    processTrailEvents();
}

void Manager::render(cam::Camera* camera) {
    for (PointList const& points : _lists) {
        points.forEach([camera](ActionPoint& point) { point.render(camera); });
    }
}

bool Manager::_isInZone(ActionPoint const& point) const {
    return _zoneRadiusUcs < 0 || !(math::distance(_zoneCentreUcs, point.getPos()) > _zoneRadiusUcs);
}

void Manager::_readTouches() {
    auto const known = std::exchange(_touches, {});
    std::span<TouchRecord const> const listed = inp::currentTouches();
    auto const isIn = [](auto const& touches, TouchRecord const& touch) {
        return std::ranges::count(touches, touch.finger, &TouchRecord::finger) != 0;
    };
    for (TouchRecord touch : known) {
        if (touch.isDown() && !isIn(listed, touch)) {
            // It lifted while the game was idle, and ends now, where it was last.
            touch.age();
            touch.down = 0;
            _touches.push_back(touch);
        }
    }
    for (TouchRecord touch : listed) {
        bool const cameWhileIdle = !touch.isNew() && !isIn(known, touch);
        if (cameWhileIdle) {
            // It begins now, unless it lifts already, with a tap that ended the pause.
            touch.age();
            touch.prevDown = 0;
        }
        if (touch.isDown() || !cameWhileIdle) {
            _touches.push_back(touch);
        }
    }
}

void Manager::processTouches() {
    if (_touches.empty()) {
        return;
    }
    // Handlers may end and remove points, and what they bring into play waits for the next frame.
    PointList::Selection const activeByList[] = {_lists[0].activePoints(), _lists[1].activePoints()};
    for (PointList::Selection const& active : activeByList) {
        for (TouchRecord const& touch : _touches) {
            for (ActionPoint* const point : active) {
                if (point->getState() == PS_ACTIVE && (_isInZone(*point) || isDragged(*point))) {
                    point->touchTest(touch);
                }
            }
        }
    }
}

void Manager::_detectPointsFusion() {
    if (!_params) {
        return;
    }
    // Positions and the radius are taken before the first event, which may change them.
    float const radiusUcs = _params->UCSfusionRadius;
    cstl::VectorFixArray<DraggedPoint, PointList::capacity> dragged;
    for (ActionPoint* const point : _lists[playerList - 1].activePoints()) {
        if (isDragged(*point) && _isInZone(*point)) {
            dragged.push_back({point, point->getPos()});
        }
    }

    for (DraggedPoint const& first : dragged) {
        auto const second = std::ranges::find_if(dragged, [&](DraggedPoint const& other) {
            return &other != &first && math::distance(first.positionUcs, other.positionUcs) < radiusUcs;
        });
        if (second == dragged.end() || first.point->getState() != PS_ACTIVE ||
            second->point->getState() != PS_ACTIVE) {
            continue;
        }
        if (Listener const listener = getListener(playerList); listener.handles("onFusion")) {
            listener.callMethod("onFusion", pointToLua(first.point), pointToLua(second->point));
        }
    }
}

void Manager::processTrailEvents() {
    auto const raise = [&](char const* event, TouchRecord const& touch) {
        // Whoever it is by now: a method may have handed over to another.
        Listener const listener = getListener(playerList);
        if (touch.finger > _latestUnheardFinger && listener.handles(event)) {
            listener.callMethod(event, touch.id);
        }
    };
    for (TouchRecord const& touch : _touches) {
        if (!touch.isNew() && !touch.isDown()) {
            raise("onTrailEnd", touch);
        }
    }
    for (TouchRecord const& touch : _touches) {
        if (touch.isNew()) {
            raise("onTrailStart", touch);
            if (!touch.isDown()) {
                raise("onTrailEnd", touch);
            }
        }
    }
}

void Manager::_onHitTest(target::Target* target) {
    // A listener may destroy the target.
    cstl::WeakPtr<target::Target> const survivor = target;
    for (PointList const& points : _lists) {
        points.forEach([&](ActionPoint const& point) {
            if (survivor && point.getHit()) {
                point.getHit()->hitTest(*target);
            }
        });
    }
}

} // namespace ap

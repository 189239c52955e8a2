// What the manager does in every frame.

#include "game/ap/Manager.h"
#include "game/ap/PhysicParam.h"
#include "game/target/Target.h"

namespace ap {
namespace {

/// The list whose points fuse, and whose listener hears the manager's own events.
constexpr int playerList = 1;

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
    std::span<TouchRecord const> const listed = inp::currentTouches();
    // A finger that lifted while the game was idle is no longer listed. It ends now, where it was last.
    auto const isOver = [&](TouchRecord const& touch) {
        return !touch.isDown() || std::ranges::count(listed, touch.id, &TouchRecord::id) != 0;
    };
    _touches.resize(
        static_cast<uint32_t>(std::ranges::remove_if(_touches, isOver).begin() - _touches.begin()));
    for (TouchRecord& touch : _touches) {
        touch.prevX = touch.x;
        touch.prevY = touch.y;
        touch.prevDown = std::exchange(touch.down, 0);
    }
    for (TouchRecord const& touch : listed) {
        _touches.push_back(touch);
    }
}

void Manager::processTouches() {
    if (_touches.empty()) {
        return;
    }
    for (PointList const& points : _lists) {
        PointList::Selection const active = points.activePoints();
        for (TouchRecord const& touch : _touches) {
            for (ActionPoint* const point : active) {
                if (_isInZone(*point) || isDragged(*point)) {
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
    Listener const listener = getListener(playerList);
    auto const raise = [&](char const* event, uint32_t touchId) {
        if (listener.handles(event)) {
            listener.callMethod(event, touchId);
        }
    };
    for (TouchRecord const& touch : _touches) {
        if (touch.isNew()) {
            raise("onTrailStart", touch.id);
        }
        if (!touch.isDown()) {
            raise("onTrailEnd", touch.id);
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

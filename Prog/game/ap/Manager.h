#pragma once

#include "game/ap/Listener.h"
#include "game/ap/LooseComponents.h"
#include "game/ap/PointList.h"
#include "game/ap/drawing/SubMovies.h"
#include "game/ap/textures/TextureStore.h"
#include "gfx/Color.h"

namespace gfx {
class SceneNode;
}

namespace ap {

struct PhysicParam;

/// Runs the action points of a duel: it builds them for the scripts, updates and draws them, passes the
/// fingers to them, and reports what happens to one listener for each of its two lists. A start-up step owns
/// the instance. UI thread only.
///
/// Lists and listeners are numbered 1 and 2. A call with another number is logged and changes nothing. So is
/// one that builds components, trails aside, before there are physics parameters.
class Manager : public cstl::Singleton<Manager> {
public:
    Manager();
    ~Manager();

    /// The new point's id. `INVALID_AP_ID` also when the list is full, or the physics needs a source point or
    /// a node that it doesn't have. A code that no factory knows only leaves its slot empty.
    int32_t addPoint(int list, gfx::SceneNode const* node, math::Vector3 const& position,
                     ComponentCode physicsCode, ComponentCode touchCode, ComponentCode generatorCode,
                     ComponentCode hitCode, char const* touchName);
    /// The point is no longer updated or drawn, but stays valid until a hundred more have been removed.
    void removePoint(int list, int32_t id);
    ActionPoint* getPoint(int list, int32_t id);
    /// How many points in this state have a component with exactly this code.
    int countPoints(int list, ComponentCode code, PointState state);

    /// Builds physics, touch, generator or hit to carry on from what the point has now. Without a `direction`
    /// the physics takes the point's heading.
    void setActionPointComponent(ActionPoint& point, ComponentCode code, char const* name,
                                 math::Vector2 const* direction);
    void setPointPhysic(ActionPoint& point, ComponentCode code, gfx::SceneNode const* node,
                        math::Vector3 const& position, math::Vector2 const& direction);
    void setPointDrawing(ActionPoint& point, ComponentCode code, char const* movie,
                         drawing::SubMovies const& subMovies);
    void setPointTrail(ActionPoint& point, ComponentCode code, char const* texture, float widthScale,
                       gfx::Color const& color);

    /// Installs one of the loose components. One that has an owner, or a code of another kind, is refused.
    void setComponentToActionPoint(ActionPoint& point, IComponent& component);
    LooseComponents& getLooseComponents() { return _looseComponents; }

    void setPhysicsParams(luax::Object const& table);
    void releasePhysicsParams();
    /// Null while there are none. The second logs that, for a caller that can't go on without them.
    PhysicParam const* getPhysicsParams() const { return _params.get(); }
    PhysicParam const* requirePhysicsParams() const;

    /// Listener 1 also hears of fusions, and of the trails of the fingers that come down from now on. One
    /// that replaces another also hears the end of those that the other has heard begin.
    void registerListener(int list, luax::Object const& listener);
    void unregisterListener(int list) { registerListener(list, {}); }
    Listener getListener(int list) const;

    /// Outside this circle points don't fuse, and only dragged ones feel fingers. A negative radius lifts it.
    void setPointsActiveZone(math::Vector2 const& centreUcs, float radiusUcs);

    /// Listeners run inside.
    void update(float dt);
    void render(cam::Camera* camera);

    /// Destroys all points, removed ones too, and the loose components, and lets the kept textures go.
    void clear();

private:
    static constexpr int listCount = 2;
    static constexpr float noZone = -1;
    /// The list whose points fuse, and whose listener hears the manager's own events.
    static constexpr int playerList = 1;

    /// Logs a number that is none.
    static bool _isListNumber(int list);
    PointList* _findList(int list);

    bool _isInZone(ActionPoint const& point) const;
    void _readTouches();
    void processTouches();
    void _detectPointsFusion();
    void processTrailEvents();

    void _onHitTest(target::Target* target);
    void _onStateClosing();

    cstl::ScopedSingleton<TextureStore> _textures;
    std::array<PointList, listCount> _lists;
    std::array<Listener, listCount> _listeners;
    LooseComponents _looseComponents;
    mem::Owned<PhysicParam> _params;
    math::Vector2 _zoneCentreUcs = math::v2Zero;
    float _zoneRadiusUcs = noZone;
    /// This update's, with those that ended since the last one.
    cstl::VectorFixArray<TouchRecord, 2 * inp::TouchDevice::maxTouches> _touches;
    /// The last to come down before there was a listener 1.
    inp::Finger _latestUnheardFinger = inp::noFinger;
};

} // namespace ap

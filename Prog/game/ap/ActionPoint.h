#pragma once

#include "cstl/WeakHandle.h"
#include "game/ap/FlightPath.h"
#include "game/ap/drawing/IDrawing.h"
#include "game/ap/generator/IGenerator.h"
#include "game/ap/hit/IHit.h"
#include "game/ap/physics/IPhysics.h"
#include "game/ap/sound/ISound.h"
#include "game/ap/touch/ITouch.h"
#include "game/ap/trail/ITrail.h"

#include <array>

namespace cam {
class Camera;
}

namespace ap {

inline constexpr int32_t INVALID_AP_ID = -1;

/// A point's life as scripts see it. None is ever `PS_WAIT`.
enum PointState : int { PS_ACTIVE, PS_DEAD, PS_INACTIVE, PS_WAIT, PS_LAST };

/// One touch target of the duel. It has an identity and a life state, and leaves all behaviour to its
/// components, which it owns. Any slot may be empty: that does nothing, has size 0 and position (0, 0), and
/// is ready. The manager owns the points. UI thread only.
class ActionPoint : public cstl::SafeExclusiveBDList<ActionPoint>::Item,
                    public cstl::HandleTarget<ActionPoint> {
public:
    /// The point starts silent, and without a drawing or a trail.
    ActionPoint(ComponentPtr<IGenerator> generator, ComponentPtr<IPhysics> physics,
                ComponentPtr<ITouch> touch, ComponentPtr<hit::IHit> hit, int listNumber);
    ActionPoint(ActionPoint const&) = delete;
    ActionPoint& operator=(ActionPoint const&) = delete;
    virtual ~ActionPoint() = default;

    /// Greater than those of all points before it.
    int32_t id() const { return _id; }
    static int32_t latestId() { return _nextId - 1; }
    int getListNumber() const { return _listNumber; }

    /// Replaces the component of its kind. Ignores null.
    void setComponent(ComponentPtr<> component);
    /// Null for an empty slot, and for a kind that doesn't exist.
    IComponent* getComponent(ComponentKind kind) const;

    IPhysics* getPhysics() const { return _get<IPhysics>(); }
    ITouch* getTouch() const { return _get<ITouch>(); }
    IDrawing* getDrawing() const { return _get<IDrawing>(); }
    IGenerator* getGenerator() const { return _get<IGenerator>(); }
    hit::IHit* getHit() const { return _get<hit::IHit>(); }
    trail::ITrail* getTrail() const { return _get<trail::ITrail>(); }
    sound::ISound* getSound() const { return _get<sound::ISound>(); }

    PointState getState() const;
    /// Whether the point has finished disappearing, and only waits to be destroyed.
    bool isGone() const { return _life == Life::Dead; }

    /// Brings a new point into play. Any other ignores it.
    void activate();
    /// Lets the point disappear, whatever its state. One that hasn't appeared yet dies at once.
    void deactivate();
    void forceDelete() { _life = Life::Dead; }
    /// For a point that leaves its list alive: nothing of it is seen or heard any more.
    void withdraw();

    /// For the generator, when it becomes ready.
    void startAppearing();
    /// For the drawing, when it has appeared or disappeared.
    void onDrawingFinished();

    /// The first two may call scripts.
    void update(float dt);
    void touchTest(TouchRecord const& touch);
    /// Whether the point came into play after this finger had come down, and no finger has caught it yet.
    bool isNewTo(TouchRecord const& touch) const { return touch.finger <= _latestOlderFinger; }
    void noteCatch() { _latestOlderFinger = inp::noFinger; }
    void render(cam::Camera* camera);

    /// In UCS.
    math::Vector2 getPos() const;
    /// These six are in pixels.
    math::Vector2 getScreenPos() const { return getPhysics() ? getPhysics()->getPos() : math::v2Zero; }
    math::Vector2 getSpeed() const { return getPhysics() ? getPhysics()->getSpeed() : math::v2Zero; }
    math::Vector2 getHeading() const { return getPhysics() ? getPhysics()->getHeading() : math::v2Zero; }
    float getDistance() const { return getPhysics() ? getPhysics()->getDistance() : 0; }
    float getDrawingSize() const { return getDrawing() ? getDrawing()->getSize() : 0; }
    FlightPath getFlightPath() const;

    /// 0 without physics.
    ComponentCode getPhysicType() const { return getPhysics() ? getPhysics()->getCode() : ComponentCode(); }

    /// Two numbers that mean something only to scripts.
    int32_t getWeight() const { return _weight; }
    void increaseWeight(int32_t amount);
    int32_t getPriority() const { return _priority; }
    void setPriority(int32_t priority) { _priority = priority; }

private:
    enum class Life { New, Appearing, Active, Disappearing, Dead };

    static constexpr size_t _slotOf(ComponentKind kind) { return static_cast<size_t>(kind) - 1; }

    template <class Interface>
    Interface* _get() const {
        return static_cast<Interface*>(_components[_slotOf(Interface::kind)].get());
    }

    bool _isGeneratorReady() const { return !getGenerator() || getGenerator()->isReady(); }

    static inline int32_t _nextId = 0;

    int32_t const _id = _nextId++;
    Life _life = Life::New;
    inp::Finger _latestOlderFinger = inp::noFinger;
    std::array<ComponentPtr<>, componentKindCount> _components;
    int32_t _weight = 1;
    int32_t _priority = 0;
    int const _listNumber;
};

/// A new handle that doesn't own the point; empty for null.
luax::Object pointToLua(ActionPoint* point);

} // namespace ap

/*
 * Sets up an active point with an invisible drawing, and renders its trail whenever the render
 * event fires. The constructor connects to the event and the destructor disconnects, so that the
 * event doesn't call a destroyed point.
 */
#include "game/ap/trail/TrailTestPoint.h"

#include "game/gm/FrameEvents.h"

namespace ap::trail {
namespace {

constexpr int testListNumber = 1;

class InvisibleDrawing final : public IDrawing {
public:
    explicit InvisibleDrawing(float size) : _size(size) {}

    ComponentCode getCode() const override { return PD_FLASH; }
    void appear() override {}
    void disappear() override {}
    void render() override {}
    float getSize() const override { return _size; }

private:
    float _size;
};

} // namespace

TrailTestPoint::TrailTestPoint(ComponentPtr<RibbonTrail> trail, float drawingSize)
    : ActionPoint(nullptr, nullptr, nullptr, nullptr, testListNumber), _trail(std::move(trail)) {
    setComponent(makeComponent<InvisibleDrawing>(drawingSize));
    // The ribbon's `render` draws nothing for a point that isn't active.
    activate();
    onDrawingFinished();
    if (_trail) {
        _trail->attach(this);
    }
    if (gm::RenderEvent* const event = gm::RenderEvent::instance()) {
        event->connect(this, &TrailTestPoint::testRender);
    }
}

TrailTestPoint::~TrailTestPoint() {
    if (gm::RenderEvent* const event = gm::RenderEvent::instance()) {
        event->disconnect(this, &TrailTestPoint::testRender);
    }
}

// Renders without an update, so no joint is added or aged between two frames.
void TrailTestPoint::testRender(cam::Camera*) {
    if (_trail) {
        _trail->render();
    }
}

} // namespace ap::trail

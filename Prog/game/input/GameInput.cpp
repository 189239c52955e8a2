/*
 * Keeps a set of finger trails, one for each touch place, and answers questions about the current
 * touches. `setTrail()` loads the texture, builds the trails and connects them to the render
 * event; `update()` then feeds and ages them, and `_removeTrails()` undoes the connection and the
 * trails. The length queries match trails to touches, while the press queries read only the touch
 * list.
 */
#include "game/input/GameInput.h"

#include "datamng/LoadFile.h"
#include "game/gm/FrameEvents.h"
#include "game/inp/TouchDevice.h"
#include "game/input/LogChannel.h"
#include "gfx/tex/Texture.h"

namespace input {
namespace {

using Touch = inp::TouchDevice::TouchRecord;

// The pointer goes into the list of current touches, so the callers use it at once and don't store
// it.
Touch const* firstTouchThat(bool (Touch::*holds)() const) {
    std::span<Touch const> const touches = inp::currentTouches();
    auto const found = std::ranges::find_if(touches, holds);
    return found != touches.end() ? &*found : nullptr;
}

// Without a touch the result is zero, which looks the same as a touch at the origin.
math::Vector2 positionOf(Touch const* touch) {
    return touch ? touch->position() : math::v2Zero;
}

} // namespace

GameInput::~GameInput() {
    // Disconnects this object from the render event before it is gone.
    _removeTrails();
}

void GameInput::update(float dt) {
    // While the input is disabled or there is no device, the trails neither take points nor age.
    inp::TouchDevice const* const device = _isEnabled ? inp::findTouchDevice() : nullptr;
    if (!device) {
        return;
    }
    for (uint32_t place = 0; place < _trails.size(); ++place) {
        // A tap within one frame draws nothing, but ends the trail of the finger before.
        if (Touch const* const touch = device->getTouch(place);
            touch && (touch->isDown() || touch->isNew())) {
            _trails[place]->addPoint(*touch);
        }
        _trails[place]->update(dt);
    }
}

void GameInput::setTrail(float widthFactor, char const* textureName, gfx::Color const& color) {
    // Loads first, so that a failure leaves the present trails in place.
    if (!textureName || !_loadTexture(textureName)) {
        return;
    }
    // Also drops an earlier connection before the new one is made below.
    _removeTrails();
    while (!_trails.full()) {
        _trails.push_back(std::make_unique<FingerTrail>(widthFactor, _texture, color.toArgb()));
    }
    if (gm::RenderEvent* const event = gm::RenderEvent::instance()) {
        event->connect(this, &GameInput::trailRender);
    }
}

void GameInput::updateTrail(float widthFactor, char const* textureName, gfx::Color const& color) {
    if (!textureName || _trails.empty()) {
        return;
    }
    char const* const currentName = _texture.get() ? _texture->getName() : nullptr;
    // Compares the text of the names, not the pointers. Without a current texture there is no
    // name, and the new one is loaded.
    bool const isSameTexture = currentName && std::string_view(currentName) == textureName;
    if (!isSameTexture && !_loadTexture(textureName)) {
        return;
    }
    for (auto const& trail : _trails) {
        trail->setTexture(_texture);
        trail->setWidthAndColor(widthFactor, color.toArgb());
    }
}

bool GameInput::_loadTexture(char const* name) {
    _texture = datamng::loadFile<gfx::tex::Texture>(name);
    if (_texture.isNull()) {
        OVS_LOG_ERROR(logChannel) << "Failed to load texture from file " << name;
    }
    return !_texture.isNull();
}

void GameInput::_removeTrails() {
    if (gm::RenderEvent* const event = gm::RenderEvent::instance()) {
        event->disconnect(this, &GameInput::trailRender);
    }
    _trails.clear();
}

void GameInput::_forEachTrail(void (FingerTrail::*operation)()) {
    for (auto const& trail : _trails) {
        (*trail.*operation)();
    }
}

float GameInput::getTouchLength(int touchId) const {
    inp::TouchDevice const* const device = inp::findTouchDevice();
    if (!device) {
        return 0;
    }
    auto const id = static_cast<uint32_t>(touchId);
    Touch const* const touch = device->findTouch(id);
    auto const trail = std::ranges::find_if(_trails, [&](std::unique_ptr<FingerTrail> const& each) {
        // A trail takes a touch id only when its finger changes, so a listed touch is matched by
        // finger. For one that is no longer listed the finger isn't known, but the id can still
        // find its trail.
        return touch ? each->getFinger() == touch->finger : each->getTouchId() == id;
    });
    return trail != _trails.end() ? (*trail)->getLength() : 0;
}

float GameInput::getCurrentMaxTrailLength() const {
    float longest = 0;
    // Touches that have left the list don't count, even if their trail still has points. With no
    // touches the result is 0.
    for (Touch const& touch : inp::currentTouches()) {
        longest = std::max(longest, getTouchLength(static_cast<int>(touch.id)));
    }
    return longest;
}

bool GameInput::isTouchPressed() const {
    return firstTouchThat(&Touch::isDown) != nullptr;
}

math::Vector2 GameInput::getTouchPos() const {
    // Of several touches that are down, the first in the list counts.
    return positionOf(firstTouchThat(&Touch::isDown));
}

bool GameInput::isTouchFront() const {
    return firstTouchThat(&Touch::isNew) != nullptr;
}

math::Vector2 GameInput::getTouchFrontPos() const {
    return positionOf(firstTouchThat(&Touch::isNew));
}

} // namespace input
